import type { Services } from '../domains/services';
import type { Block, BlockText, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

/** A form that an app opens over everything else. */
export interface View {
  id: string;
  title: BlockText;
  close?: { type: 'button'; text: BlockText };
  submit?: { type: 'button'; text: BlockText };
  blocks: Block[];
}

/** What a user did with the blocks of an app. */
export interface Interaction {
  services: Services;
  workspace: Workspace;
  user: User;
  type: string;
  actionId: string;
  payload: Record<string, unknown>;
  container: { type?: unknown; id?: unknown };
  viewId: string;
}

/** What the client shall do about it; nothing when the app has already answered in the room. */
export type AppAnswer =
  | { type: 'modal.open' | 'modal.update'; view: View }
  | { type: 'errors'; viewId: string; errors: Record<string, string> }
  | { type: 'modal.close'; viewId: string }
  | undefined;

export interface App {
  id: string;
  interact: (interaction: Interaction) => AppAnswer;
}
