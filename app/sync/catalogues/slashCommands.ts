/*
 * Loads the server's slash commands into the database, with the command itself as the record's id,
 * and removes stored ones that the server no longer lists.
 */
import { id, list, record } from '@/lib/shapes';

import type { ServerContext } from '../context';
import { storeRecords } from './storeRecords';

type SlashCommand = { command: string };

const readCommands = list(record<SlashCommand>({ command: id }, ['command']));

/** Makes the stored commands those that the server has now. */
export async function getSlashCommands(context: ServerContext) {
  const reply = await context.client.get<{ commands?: unknown }>('commands.list');
  const commands = readCommands(reply.commands);
  // Going on without any command would remove all the stored ones.
  if (!commands?.length) return;
  const told = new Map(commands.map((command) => [command.command, command]));
  const stored = await context.database.get('slash_commands').query().fetchIds();
  await storeRecords(
    context,
    'slash_commands',
    told,
    stored.filter((id) => !told.has(id)),
  );
}
