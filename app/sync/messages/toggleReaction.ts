import type { Reaction } from '@/database';
import { logError } from '@/lib/log';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { ServerContext } from '../context';
import { findCopies } from './messageTables';

type Reacting = { messageId: string; emoji: string; username: string };

const hasReacted = (reactions: Reaction[], { emoji, username }: Reacting) =>
  reactions.some((reaction) => reaction.emoji === emoji && reaction.usernames.includes(username));

/** A reaction that grows or shrinks keeps its place. */
function changeReactions(reactions: Reaction[], reacting: Reacting, shouldReact: boolean): Reaction[] {
  const { messageId, emoji, username } = reacting;
  if (hasReacted(reactions, reacting) === shouldReact) return reactions;
  if (!reactions.some((reaction) => reaction.emoji === emoji)) {
    return [...reactions, { _id: `${messageId}${emoji}`, emoji, usernames: [username] }];
  }
  return reactions
    .map((reaction) => {
      if (reaction.emoji !== emoji) return reaction;
      const others = reaction.usernames.filter((each) => each !== username);
      return { ...reaction, usernames: shouldReact ? [...others, username] : others };
    })
    .filter(({ usernames }) => usernames.length > 0);
}

/** Without `shouldReact` it turns to the contrary. Answers how it was. */
async function storeReaction(context: ServerContext, reacting: Reacting, shouldReact?: boolean) {
  return context.database.write(async () => {
    const records = await findCopies(context, [reacting.messageId]);
    const had = hasReacted(records[0]?.reactions ?? [], reacting);
    await context.database.batch(
      records.map((record) =>
        record.prepareUpdate((row) => {
          row.reactions = changeReactions(row.reactions ?? [], reacting, shouldReact ?? !had);
        }),
      ),
    );
    return had;
  });
}

/**
 * Adds the user's reaction to a message, or takes it back. It shows at once, and no longer when the server refuses; then
 * this fails.
 */
export async function toggleReaction(context: ServerContext, emoji: string, messageId: string) {
  const username = getUserSelector(store.getState()).username ?? '';
  const reacting = { messageId, emoji, username };
  const had = await storeReaction(context, reacting);
  try {
    await context.client.setReaction(emoji, messageId);
  } catch (error) {
    await storeReaction(context, reacting, had).catch(logError);
    throw error;
  }
}
