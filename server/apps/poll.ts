/*
 * Posts a question with a voting button for each answer, and redraws that message at each vote.
 * `openPoll` posts as the desk's user and ties the poll to the message that `post` returns; `vote`
 * finds it again through that message, records the choice and replaces the blocks. The tally is
 * held in memory, in `polls`, and the blocks are derived from it.
 */
import { joinedRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import type { Services } from '../domains/services';
import { post } from '../live/posting';
import type { Block, Message, Room } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { button, markdown } from './elements';
import { desk } from './sample-desk';
import type { App, Interaction } from './types';

/** Asks a room or a thread. Everybody has one vote, and may change it. */
export const poll: App = { id: 'poll', interact: vote };

interface Poll {
  question: string;
  answers: string[];
  /** The chosen answers, by the ids of those who chose them. */
  votes: Map<string, string>;
}

/**
 * Keyed by the message object itself, not by its id: a copy put in its place would have no poll.
 * The entry doesn't keep a message alive that is otherwise gone.
 */
const polls = new WeakMap<Message, Poll>();

/** Takes a question and its answers with blanks between them. Answers whether there was something to choose. */
export function openPoll(services: Services, workspace: Workspace, room: Room, text: string, tmid?: string) {
  // The set drops repeats, since an answer also serves as block id and action id: `Tea? green
  // black green` leaves two answers.
  const [question = '', ...answers] = new Set(text.split(/\s+/));
  if (answers.length < 2) return false;
  const asked: Poll = { question, answers, votes: new Map() };
  const given = { msg: '', blocks: draw(asked), ...(tmid && { tmid }) };
  polls.set(post(services, workspace, room, desk(workspace), given), asked);
  return true;
}

function draw({ question, answers, votes }: Poll): Block[] {
  const count = (answer: string) => [...votes.values()].filter((chosen) => chosen === answer).length;
  const blocks: Block[] = [
    { type: 'section', blockId: 'question', text: markdown(`**${question}**`) },
    ...answers.map((answer): Block => ({
      type: 'section',
      blockId: answer,
      text: markdown(`${answer}：${count(answer)} 票`),
      accessory: button(answer, '投票'),
    })),
  ];
  return blocks.map((block) => ({ ...block, appId: poll.id }));
}

function vote({ services, workspace, user, actionId, container }: Interaction) {
  const message = workspace.messages.get(String(container.id));
  joinedRoom(workspace, user, message?.rid);
  const asked = message && polls.get(message);
  if (!message || !asked?.answers.includes(actionId))
    throw new CallError('error-invalid-action', 'There is nothing to vote on here');
  // A second vote overwrites the first: when somebody moves from green to black, green falls from
  // 1 to 0 and black rises from 0 to 1.
  asked.votes.set(user._id, actionId);
  message.blocks = draw(asked);
  services.news.message(message);
  return undefined;
}
