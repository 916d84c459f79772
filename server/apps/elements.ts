/*
 * Builds the texts, buttons and selects from which the notices and forms of the apps are put
 * together.
 */
import type { BlockElement, BlockText } from '../workspace/types';

export const plain = (text: string): BlockText => ({ type: 'plain_text', text });
export const markdown = (text: string): BlockText => ({ type: 'mrkdwn', text });

/** Choices by value, in the order in which they are offered. */
export const options = (choices: Record<string, string>) =>
  Object.entries(choices).map(([value, text]) => ({ value, text: plain(text) }));

/**
 * The action id doubles as the value, unless `more`, which is spread last, says otherwise.
 */
export const button = (actionId: string, text: string, more: Partial<BlockElement> = {}): BlockElement => ({
  type: 'button',
  actionId,
  text: plain(text),
  value: actionId,
  ...more,
});

type SelectType = 'static_select' | 'multi_static_select' | 'select_input' | 'overflow';

/**
 * Leaves `initialValue` out altogether when none is given, while an empty string or list is kept.
 */
export const select = (
  type: SelectType,
  actionId: string,
  placeholder: string,
  choices: Record<string, string>,
  initialValue?: string | string[],
): BlockElement => ({
  type,
  actionId,
  placeholder: plain(placeholder),
  options: options(choices),
  ...(initialValue !== undefined && { initialValue }),
});
