/*
 * Lists slash commands over REST, runs them, and offers previews to choose from before anything is
 * sent. The commands stand in one table, and each entry brings the function that carries it out. A
 * request is first matched to its entry, then readRun turns the body into a Run with the joined
 * room, the trimmed text and the thread. The functions make their own permission checks, then post
 * to the room, change a record or tell only the caller.
 */
import { openPoll, poll } from '../apps/poll';
import { openLoanForm, sampleDesk } from '../apps/sample-desk';
import { joinedRoom } from '../calls/access';
import { CallError, notAllowed, notFound } from '../calls/errors';
import { asRecord, requireText } from '../calls/params';
import { Reply } from '../calls/reply';
import { post } from '../live/posting';
import { pictureNames, pictures } from '../seeds/pictures';
import type { Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { tellAnswer } from './interactions';
import { requireWritable, threadIn } from './messages';
import { page } from './paging';
import type { Services } from './services';

/**
 * Built by readRun, so the room is one that joinedRoom let the user into and the text is trimmed.
 * Whether the user may write there is still open, which is why the functions that post text or
 * pictures call requireWritable themselves.
 */
interface Run {
  services: Services;
  workspace: Workspace;
  user: User;
  room: Room;
  subscription: Subscription;
  /** What was typed after the command. */
  params: string;
  tmid?: string;
  /** By which the client knows the form that answers this command. */
  triggerId?: string;
}

interface Command {
  command: string;
  params: string;
  description: string;
  /** The app that the command belongs to. */
  appId?: string;
  /**
   * Returns nothing that reaches the client; a refusal is thrown.
   */
  run: (run: Run) => void;
  previews?: Previews;
}

interface PreviewItem {
  id: string;
  type: 'image';
  value: string;
}

/** What a command offers to choose from before anything is sent. */
interface Previews {
  /**
   * Gets the trimmed text but no Run, as looking at the choices posts nothing.
   */
  find: (params: string, origin: string) => PreviewItem[];
  choose: (run: Run, id: string) => void;
}

/**
 * Makes the run function of a command that only rewrites its text. Trimming comes after the
 * rewriting, so a shrug without text loses the space that would otherwise lead the message.
 */
const say = (text: (params: string) => string) => (run: Run) => {
  const { services, workspace, user, room, subscription, params, tmid } = run;
  requireWritable(workspace, room, subscription);
  post(services, workspace, room, user, { msg: text(params).trim(), ...(tmid && { tmid }) });
};

const PICTURES = '/pictures';

/**
 * Looks for the text in the key and the name joined by a space, minding upper and lower case.
 * Empty text is contained in every string, so it finds all pictures.
 */
const findPictures = (text: string) =>
  Object.keys(pictureNames).filter((key) => `${key} ${pictureNames[key]}`.includes(text));

/**
 * The order here is the order of the list that clients get. The functions named here are hoisted
 * declarations, but `say` is a constant and has to stand above the table.
 */
const commands: Command[] = [
  { command: 'me', params: '内容', description: '以动作的形式发送', run: say((text) => `_${text}_`) },
  {
    command: 'shrug',
    params: '内容（可选）',
    description: '在内容后加上 ¯\\_(ツ)_/¯',
    run: say((text) => `${text} ¯\\\\\\_(ツ)\\_/¯`),
  },
  {
    command: 'tableflip',
    params: '内容（可选）',
    description: '掀桌 (╯°□°）╯︵ ┻━┻',
    run: say((text) => `${text} (╯°□°）╯︵ ┻━┻`),
  },
  {
    command: 'unflip',
    params: '内容（可选）',
    description: '把桌子放好 ┬─┬ ノ( ゜-゜ノ)',
    run: say((text) => `${text} ┬─┬ ノ( ゜-゜ノ)`),
  },
  { command: 'topic', params: '主题', description: '修改房间主题', run: changeTopic },
  {
    command: 'status',
    params: '状态说明',
    description: '修改您的状态说明',
    // Touches no room, yet the caller still has to name a joined one, because readRun runs first.
    // Empty text clears the status.
    run: ({ services, user, params }) => {
      user.statusText = params;
      services.news.status(user);
    },
  },
  { command: 'form', params: '', description: '填写借样机的表单', appId: sampleDesk.id, run: openForm },
  {
    command: 'pic',
    params: '关键词（可选）',
    description: '挑一张图片发送',
    // Takes the first hit. Without one the key is undefined, and the default key of sendPicture
    // has to pass the check there.
    run: (run) => sendPicture(run, findPictures(run.params)[0]),
    previews: {
      find: (params, origin) =>
        findPictures(params).map((id) => ({ id, type: 'image', value: `${origin}${PICTURES}/${id}` })),
      choose: sendPicture,
    },
  },
  {
    command: 'poll',
    params: '问题 选项 选项…',
    description: '发起投票',
    appId: poll.id,
    run: askEverybody,
  },
];

export function addCommands(services: Services) {
  const { calls } = services;
  calls.rest('GET commands.list', ({ query }) => {
    const { part, ...numbers } = page(commands, query);
    // Functions have no place in a JSON answer, so `run` is dropped and `previews` shrinks to a
    // yes or no.
    const list = part.map(({ run: _run, previews, ...told }) => ({
      ...told,
      clientOnly: false,
      providesPreview: previews !== undefined,
    }));
    return { commands: list, ...numbers };
  });

  calls.rest('POST commands.run', ({ workspace, user, body }) => {
    // The command is looked up before its argument is evaluated, so an unknown name is refused
    // before the room is read.
    findCommand(body.command).run(readRun(services, workspace, user, body));
  });

  calls.rest('GET commands.preview', ({ workspace, user, query, origin }) => {
    const { previews } = findPreviews(query.get('command'));
    // Called for its check alone; the result is not needed.
    joinedRoom(workspace, user, query.get('roomId'));
    return { preview: { i18nTitle: '', items: previews.find((query.get('params') ?? '').trim(), origin) } };
  });

  calls.rest('POST commands.preview', ({ workspace, user, body }) => {
    const { previews } = findPreviews(body.command);
    const id = requireText(asRecord(body.previewItem), 'id');
    previews.choose(readRun(services, workspace, user, body), id);
  });

  /** Open to everyone, as pictures in previews are loaded without a login. */
  calls.openRest(`GET ${PICTURES}/:key`, ({ path: { key = '' } }) => {
    // Asks for own keys, so that an inherited name such as "toString" does not count as a picture.
    if (!Object.hasOwn(pictureNames, key)) throw notFound();
    return new Reply(200, { 'Content-Type': 'image/png' }, pictures(key).content);
  });
}

function findCommand(name: unknown): Command {
  const command = commands.find((candidate) => candidate.command === name);
  if (command) return command;
  throw new CallError('error-invalid-command', 'The command does not exist');
}

/**
 * Hands the previews back as present, which spares both callers a check of the optional field.
 */
function findPreviews(name: unknown): { previews: Previews } {
  const { previews } = findCommand(name);
  if (previews) return { previews };
  throw new CallError('error-invalid-command', 'The command has no previews');
}

function readRun(
  services: Services,
  workspace: Workspace,
  user: User,
  { roomId, tmid, params, triggerId }: Record<string, unknown>,
): Run {
  const { room, subscription } = joinedRoom(workspace, user, roomId);
  return {
    services,
    workspace,
    user,
    room,
    subscription,
    params: String(params ?? '').trim(),
    tmid: threadIn(workspace, room, tmid),
    triggerId: typeof triggerId === 'string' ? triggerId : undefined,
  };
}

function changeTopic({ services, workspace, user, room, subscription, params }: Run) {
  if (!workspace.permissions.allows('edit-room', user, subscription)) throw notAllowed();
  // Set before posting, as the message takes its text from the room. Empty text clears the topic.
  room.topic = params;
  post(services, workspace, room, user, { t: 'room_changed_topic', msg: room.topic });
}

function openForm({ services, workspace, user, room, subscription, triggerId }: Run) {
  requireWritable(workspace, room, subscription);
  if (!triggerId) throw new CallError('error-invalid-params', 'Forms open only for a "triggerId"');
  tellAnswer(services, user, sampleDesk.id, triggerId, openLoanForm(room._id));
}

function askEverybody({ services, workspace, user, room, subscription, params, tmid }: Run) {
  requireWritable(workspace, room, subscription);
  // A falsy answer means that no poll was opened. The call still succeeds, and the caller alone
  // gets the hint, in the same room and thread.
  if (openPoll(services, workspace, room, params, tmid)) return;
  // Nobody else is told, and it is kept nowhere.
  const hint = '请写上问题和至少两个选项，用空格隔开，例如：/poll 周五去哪 爬山 看展';
  services.news.toUser(user._id, 'message', { rid: room._id, tmid, msg: hint });
}

function sendPicture({ services, workspace, user, room, subscription, tmid }: Run, key = '') {
  requireWritable(workspace, room, subscription);
  if (!Object.hasOwn(pictureNames, key)) throw new CallError('error-no-picture', 'There is no such picture');
  // Both checks come before this, so a refused picture leaves no upload behind. The message needs
  // the stored upload for its file id and attachment.
  const upload = workspace.uploads.add(room, user, { type: 'image/png', ...pictures(key) });
  post(services, workspace, room, user, {
    msg: '',
    file: { _id: upload._id, name: upload.name, type: upload.type },
    attachments: [workspace.uploads.attachment(upload)],
    ...(tmid && { tmid }),
  });
}
