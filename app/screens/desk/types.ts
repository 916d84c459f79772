import type { Visitor, ServerRoom } from '@/client/operations/types';

/** A visitor's conversation, as the server describes it, and the visitor. */
export type LivechatEditParams = { rid: string; room: ServerRoom; roomUser: Visitor };
