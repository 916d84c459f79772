import type { MessageRecord } from '@/database';
import { events, logEvent } from '@/lib/log';
import { getPermalinkMessage, type RoomNaming } from '@/lib/rooms';
import { generateTriggerId } from '@/sync/blocks';
import type { ServerContext } from '@/sync/context';
import { inTurn } from '@/sync/messages';
import { findPresent } from '@/sync/people/people';
import { isEncryptedNow } from '@/sync/rooms/heardNow';

import type { Place } from './drafts';

/** A message that is being answered. */
export type Reply = {
  message: Pick<MessageRecord, 'id' | 'msg' | 'ts' | 'u' | 'attachments'> & {
    t?: string | null;
    tmid?: string | null;
  };
  /** Where it stands, if not in the room that is written in. */
  room?: RoomNaming;
  /** Answers in the message's thread; otherwise the message is quoted. */
  withMention: boolean;
  /** Its user has just begun it, which a restored one's hasn't. */
  isNew?: boolean;
};

export type ComposedMessage = { text: string; tmid?: string; tshow?: boolean; isSecret?: boolean };

type Writing = {
  text: string;
  tshow: boolean;
  reply?: Reply;
  room: RoomNaming;
  /** The user's own. */
  userId?: string;
  server: string;
  threadsEnabled: boolean;
};

/** What is sent for a written text. */
export function composeMessage(writing: Writing): ComposedMessage {
  const { text, tshow, reply, room, userId, server, threadsEnabled } = writing;
  if (!reply) return { text, tshow };
  const { message, withMention } = reply;
  // An answer to a thread's reply, shown in the room too, belongs to that thread.
  if (withMention && threadsEnabled) return { text, tmid: message.tmid || message.id, tshow };
  const author = message.u && findPresent(message.u);
  const isNamed = withMention && room.t !== 'd' && author?.username && author._id !== userId;
  const mention = isNamed ? `@${author.username} ` : '';
  return {
    text: `[ ](${getPermalinkMessage(server, reply.room ?? room, message.id)}) ${mention} ${text}`,
    tshow,
  };
}

type Command = {
  /** As typed: the beginning of a command's name is enough. */
  name: string;
  appId?: string | null;
  /** The room is encrypted, and the server will read what is written to the command. */
  isSecret: boolean;
};

/** The command whose name a text begins with; in an encrypted room it has to be the whole name. */
export async function findCommand(
  context: ServerContext,
  rid: string,
  text: string,
  wasSecret: boolean,
): Promise<Command | undefined> {
  const { database } = context;
  const [name = ''] = text.slice(1).split(' ');
  if (!text.startsWith('/') || !name) return undefined;
  const commands = await database.get('slash_commands').query().fetch();
  const matching = commands.filter(({ id }) => id.toLowerCase().startsWith(name.toLowerCase()));
  const exact = matching.find(({ id }) => id === name);
  const isSecret = matching.length > 0 && (wasSecret || (await isEncryptedNow(context, rid)));
  const command = isSecret ? exact : (exact ?? matching[0]);
  return command && { name, appId: command.appId, isSecret };
}

/** `agree` asks the user, should the room have been encrypted since. */
export async function runCommand(
  context: ServerContext,
  place: Place,
  text: string,
  command: Command,
  agree: () => Promise<boolean>,
) {
  logEvent(events.COMMAND_RUN);
  try {
    const params = text.replace(/^\S+/, '').trim();
    // The texts before it arrive first. Those after it don't wait for what it does.
    await inTurn(context, place.rid, async () => {});
    if (!command.isSecret && (await isEncryptedNow(context, place.rid)) && !(await agree())) return;
    const triggerId = generateTriggerId(command.appId);
    await context.client.runSlashCommand(command.name, place.rid, params, triggerId, place.tmid);
  } catch (error) {
    logEvent(events.COMMAND_RUN_F);
    throw error;
  }
}
