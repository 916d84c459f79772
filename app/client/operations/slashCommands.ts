/*
 * Runs slash commands and offers previews of what they would send. The items from
 * `getCommandPreview` are for choosing from, and `executeCommandPreview` sends the chosen one back
 * to the same endpoint, by POST instead of GET.
 */
import { list, record, text } from '@/lib/shapes';
import type { Transport } from '../types';
import type { Success } from './types';

export type CommandPreviewItem = { id: string; type: string; value: string };

export const runSlashCommand = (
  transport: Transport,
  command: string,
  roomId: string,
  params: string,
  triggerId?: string,
  tmid?: string,
) => transport.post<Success>('commands.run', { command, roomId, params, triggerId, tmid });

const readItems = list(
  record<CommandPreviewItem>({ id: text, type: text, value: text }, ['id', 'type', 'value']),
);

/** What the command would send, to choose from. */
export const getCommandPreview = async (
  transport: Transport,
  command: string,
  roomId: string,
  params: string,
) => {
  type Reply = Success & { preview?: { items: unknown } };
  const { preview } = await transport.get<Reply>('commands.preview', { command, roomId, params });
  // A command without a preview, or with one that can't be read, gives an empty list.
  return readItems(preview?.items) ?? [];
};

/**
 * Takes `params` before `roomId`, the reverse of the two functions above. All are strings, so the
 * compiler won't catch a swap.
 */
export const executeCommandPreview = (
  transport: Transport,
  command: string,
  params: string,
  roomId: string,
  previewItem: CommandPreviewItem,
  triggerId?: string,
  tmid?: string,
) => transport.post<Success>('commands.preview', { command, params, roomId, previewItem, triggerId, tmid });
