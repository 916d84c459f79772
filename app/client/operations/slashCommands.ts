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

export const getCommandPreview = (transport: Transport, command: string, roomId: string, params: string) =>
  transport.get<Success & { preview?: { items: CommandPreviewItem[] } }>('commands.preview', {
    command,
    roomId,
    params,
  });

export const executeCommandPreview = (
  transport: Transport,
  command: string,
  params: string,
  roomId: string,
  previewItem: CommandPreviewItem,
  triggerId?: string,
  tmid?: string,
) => transport.post<Success>('commands.preview', { command, params, roomId, previewItem, triggerId, tmid });
