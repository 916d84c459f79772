/*
 * Turns a burst of keys into offers in two stages. A first debounce reads the text, finds the
 * trigger and answers with command previews or with what is at hand; a second then asks the
 * server, if it knows that kind of name. Both stages carry the same question object, and an answer
 * is shown only while that object is still the latest, so newly tracked text or a stop voids what
 * is pending.
 */
import type { CommandPreviewItem } from '@/client/operations/slashCommands';
import { findRecord } from '@/database';
import { debounce } from '@/lib/debounce';
import { logError } from '@/lib/log';
import type { ServerContext } from '@/sync/context';
import { isEncryptedNow } from '@/sync/rooms/heardNow';

import type { Written } from '../ComposerInput.types';
import { isKnownToServer, lookUpEverywhere, lookUpHere, type Suggestion } from './lookUp';
import { findParameters, findTrigger, MENTIONS_TRACKING_TYPE_COMMANDS, type Trigger } from './trigger';

export type Previews = {
  command: string;
  params: string;
  appId: string | null;
  previews: CommandPreviewItem[];
};

/** What the user may choose from: names for what is being typed, or what a command would send. */
export type Offer = { trigger: Trigger } & ({ suggestions: Suggestion[] } | Previews);

/** After the last key. */
const TRACKING_DELAY = 100;
/** After that, for what the server is asked. */
const SERVER_DELAY = 300;

type Options = {
  context: ServerContext;
  /** Where commands would run; without one, none are offered. */
  rid?: string;
  read: () => Written;
  show: (offer: Offer | undefined) => void;
};

/** Follows what is typed and shows what fits. An answer to an older question is dropped. */
export function createTracker({ context, rid, read, show }: Options) {
  let latest = {};
  let dismissed: Trigger | undefined;

  const answer = async (question: object, find: () => Promise<Offer>) => {
    try {
      const offer = await find();
      if (question === latest) show(offer);
    } catch (error) {
      // What is shown stays as it is when a look-up fails.
      logError(error);
    }
  };

  const isSecret = async () => !!rid && (await isEncryptedNow(context, rid));

  const askServer = debounce((question: object, trigger: Trigger) => {
    void answer(question, async () => {
      // The room is passed on only when it is encrypted.
      const secretRoom = (await isSecret()) ? rid : undefined;
      return { trigger, suggestions: await lookUpEverywhere(context, trigger, secretRoom) };
    });
  }, SERVER_DELAY);

  async function findPreviews(trigger: Trigger, text: string): Promise<Offer | undefined> {
    const written = findParameters(text);
    if (!written || !rid) return undefined;
    const commands = context.database.get('slash_commands');
    const command = await findRecord(commands, written.command);
    // Encryption is checked before the call that would send the parameters, and last, so only for
    // a command that has previews.
    if (!command?.providesPreview || (await isSecret())) return undefined;
    const offer = { trigger, ...written, appId: command.appId };
    try {
      const previews = await context.client.getCommandPreview(written.command, rid, written.params);
      return { ...offer, previews };
    } catch (error) {
      logError(error);
      // An empty list, unlike undefined, keeps the caller from falling back to names.
      return { ...offer, previews: [] };
    }
  }

  const track = debounce(() => {
    const question = (latest = {});
    // A question still waiting from earlier text would cost a request whose answer is dropped
    // anyway.
    askServer.stop();
    const written = read();
    const trigger = findTrigger(written);
    // A dismissal holds for a position, not a keyword: after ":a" is dismissed at 0, ":ab" stays
    // quiet, while ":c" at 4 clears it, as does a text without a trigger.
    if (trigger?.start !== dismissed?.start) dismissed = undefined;
    const isOffered = rid || trigger?.type !== MENTIONS_TRACKING_TYPE_COMMANDS;
    if (!trigger || dismissed || !isOffered) {
      show(undefined);
      return;
    }
    void answer(question, async () => {
      const previews = await findPreviews(trigger, written.text);
      return previews ?? { trigger, suggestions: await lookUpHere(context, trigger) };
    });
    if (isKnownToServer(trigger)) askServer(question, trigger);
  }, TRACKING_DELAY);

  const stop = () => {
    latest = {};
    track.stop();
    askServer.stop();
    dismissed = undefined;
    show(undefined);
  };

  return {
    follow: track,
    stop,
    /** Offers nothing more for this sign. */
    dismiss(trigger: Trigger) {
      stop();
      // Set after stop, which clears it.
      dismissed = trigger;
    },
  };
}
