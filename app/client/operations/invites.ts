import type { Invite, InviteParams } from '@/store/types';
import type { Transport } from '../types';
import type { ServerRoom, Success } from './types';

export const findOrCreateInvite = (
  transport: Transport,
  { rid, days, maxUses }: { rid: string } & InviteParams,
) => transport.post<Success & Invite>('findOrCreateInvite', { rid, days, maxUses });

export const validateInviteToken = (transport: Transport, token: string) =>
  transport.post<Success & { valid: boolean }>('validateInviteToken', { token });

export const useInviteToken = (transport: Transport, token: string) =>
  transport.post<Success & { room: ServerRoom & { rid: string } }>('useInviteToken', { token });
