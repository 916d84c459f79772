/*
 * Sends a chosen preview to the server with its command, parameters, room and thread, under a
 * trigger id made for the command's app; a failed call rejects to the caller.
 */
import type { CommandPreviewItem } from '@/client/operations/slashCommands';
import { generateTriggerId } from '@/sync/blocks';
import type { ServerContext } from '@/sync/context';

import type { Place } from '../drafts';
import type { Previews } from './tracker';

/** Runs a command with what was chosen from its previews. */
export async function runPreview(
  { client }: ServerContext,
  { rid, tmid }: Place,
  { command, params, appId }: Previews,
  preview: CommandPreviewItem,
) {
  const triggerId = generateTriggerId(appId);
  await client.executeCommandPreview(command, params, rid, preview, triggerId, tmid);
}
