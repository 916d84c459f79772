import { isCancelled } from '@/lib/cancelled';
import { Failure, isFailure } from '@/platform/failure';

/** What SQLite says when the device lets nothing be written. Full storage shows as either, depending on the system. */
const DEVICE_REFUSES = /disk|full|readonly/i;

/** Names the reason for the user where it lies with the device's storage; any other error stays as it is. */
export const explainWriteError = (error: unknown): unknown =>
  error instanceof Error && !(error instanceof Failure) && DEVICE_REFUSES.test(error.message)
    ? new Failure('Storage_failed', error.message)
    : error;

/** A database that can't even be opened. */
export const explainOpenError = (error: unknown): unknown =>
  error instanceof Failure || isCancelled(error)
    ? error
    : new Failure('Storage_failed', error instanceof Error ? error.message : String(error));

/** Whether something could not be stored for a reason that may pass by itself, as when the user makes room. */
export const isStorageFailure = (error: unknown): boolean => isFailure(error, 'Storage_failed');
