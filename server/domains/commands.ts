import { joinedRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { post } from '../live/posting';
import type { Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { requireWritable, threadIn } from './messages';
import { page } from './paging';
import type { Services } from './services';

interface Run {
  services: Services;
  workspace: Workspace;
  user: User;
  room: Room;
  subscription: Subscription;
  /** What was typed after the command. */
  params: string;
  tmid?: string;
}

interface Command {
  command: string;
  params: string;
  description: string;
  run: (run: Run) => void;
}

const say = (text: (params: string) => string) => (run: Run) => {
  const { services, workspace, user, room, subscription, params, tmid } = run;
  requireWritable(workspace, room, subscription);
  post(services, workspace, room, user, { msg: text(params).trim(), ...(tmid && { tmid }) });
};

const commands: Command[] = [
  { command: 'me', params: '内容', description: '以动作的形式发送', run: say((text) => `_${text}_`) },
  {
    command: 'shrug',
    params: '内容（可选）',
    description: '在内容后加上 ¯\\_(ツ)_/¯',
    run: say((text) => `${text} ¯\\\\_(ツ)_/¯`),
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
    run: ({ services, user, params }) => {
      user.statusText = params;
      services.news.status(user);
    },
  },
];

export function addCommands(services: Services) {
  const { calls } = services;
  calls.rest('GET commands.list', ({ query }) => {
    const { part, ...numbers } = page(commands, query);
    const list = part.map(({ run: _run, ...told }) => ({
      ...told,
      clientOnly: false,
      providesPreview: false,
    }));
    return { commands: list, ...numbers };
  });

  calls.rest('POST commands.run', ({ workspace, user, body }) => {
    const command = commands.find((candidate) => candidate.command === body.command);
    if (!command) throw new CallError('error-invalid-command', 'The command does not exist');
    const { room, subscription } = joinedRoom(workspace, user, body.roomId);
    const tmid = threadIn(workspace, room, body.tmid);
    const params = String(body.params ?? '').trim();
    command.run({ services, workspace, user, room, subscription, params, tmid });
  });
}

function changeTopic({ services, workspace, user, room, subscription, params }: Run) {
  if (!workspace.permissions.allows('edit-room', user, subscription)) throw notAllowed();
  room.topic = params;
  post(services, workspace, room, user, { t: 'room_changed_topic', msg: room.topic });
}
