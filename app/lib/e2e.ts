/** The type of an encrypted message. */
export const E2E_MESSAGE_TYPE = 'e2e';

/** Whether its text is still cipher, or clear: decrypted here, or written on this device. */
export const E2E_STATUS = { PENDING: 'pending', DONE: 'done' } as const;

/** The types of rooms that can be encrypted: conversations and private groups. */
const E2E_ROOM_TYPES = ['d', 'p'];

/** Whether what is written in a room has to be encrypted, as far as its own record tells. */
export const tellsEncryption = ({ t, encrypted }: { t?: string | null; encrypted?: boolean | null }) =>
  encrypted ?? (t && !E2E_ROOM_TYPES.includes(t) ? false : undefined);

type Encrypted = { t?: unknown; e2e?: unknown };

/** An encrypted message that this device has not been able to read yet. */
export const isUnreadable = ({ t, e2e }: Encrypted) => t === E2E_MESSAGE_TYPE && e2e !== E2E_STATUS.DONE;
