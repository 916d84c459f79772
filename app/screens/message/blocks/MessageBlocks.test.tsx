/*
 * Tests the blocks of a message through what a user does: it renders raw blocks, presses their
 * controls by test id and looks at the calls that reach `blockAction`. Covered are the shortening
 * of a long list of actions, a button that is pressed while it is busy or after a failure, and the
 * values that selects report.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import i18n from '@/i18n';

import { MessageBlocks } from './MessageBlocks';

// The library's own mock supplies fixed insets without a provider. It is required inside the
// factory because `jest.mock` is moved above the imports.
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);

const words = (text: string) => ({ type: 'plain_text', text });
/**
 * The value differs from the action id, `act0!` against `act0`, so that a mix-up of the two would
 * show.
 */
const button = (actionId: string) => ({
  type: 'button',
  actionId,
  text: words(actionId),
  value: `${actionId}!`,
});
const actions = (count: number) => ({
  type: 'actions',
  blockId: 'b',
  appId: 'second',
  elements: Array.from({ length: count }, (_, index) => button(`act${index}`)),
});

function show(...blocks: object[]) {
  const blockAction = jest.fn(async (_: object): Promise<unknown> => undefined);
  render(<MessageBlocks id="m" blocks={blocks} blockAction={blockAction} />);
  return blockAction;
}

// Five and six lie on either side of the limit, so the pair pins down where the cut begins.
it.each([
  { count: 5, first: 5, isCut: false },
  { count: 6, first: 5, isCut: true },
])('$count actions show $first at first', ({ count, first, isCut }) => {
  show(actions(count));
  expect(screen.getAllByText(/^act/)).toHaveLength(first);
  const more = screen.queryByText(i18n.t('Show_more'));
  expect(Boolean(more)).toBe(isCut);
  if (more) fireEvent.press(more);
  expect(screen.getAllByText(/^act/)).toHaveLength(count);
  expect(screen.queryByText(i18n.t('Show_more'))).toBeNull();
});

it('tells the app of the first block, once at a time, and can be used again after a failure', async () => {
  const blockAction = show({ type: 'divider', appId: 'first' }, actions(1));
  let fail = () => {};
  // The first call stays open until `fail` rejects it. A promise runs its executor at once, so
  // `fail` is already the real one before the first press.
  blockAction.mockReturnValueOnce(new Promise((_, reject) => (fail = () => reject(new Error('offline')))));
  const press = () => fireEvent.press(screen.getByTestId('block-act0'));
  press();
  press();
  // The second press came while the button was loading and left no call. The app is `first`, from
  // the divider, though the button's own block names `second`.
  expect(blockAction.mock.calls).toEqual([
    [{ actionId: 'act0', blockId: 'b', appId: 'first', value: 'act0!', mid: 'm' }],
  ]);
  // `useControl` catches the rejection and ends the loading, so the next press gets through as the
  // second call.
  await act(async () => fail());
  await act(async () => press());
  expect(blockAction).toHaveBeenCalledTimes(2);
});

it('reports each change of a choice of several with all that is chosen', async () => {
  const options = ['Red', 'Green'].map((name) => ({ text: words(name), value: name }));
  const accessory = { type: 'multi_static_select', actionId: 'colours', options };
  const blockAction = show({ type: 'section', accessory });
  fireEvent.press(screen.getByTestId('block-colours'));
  // Both names contain these letters if case is ignored, `Red` and `Green`, so both can still be
  // pressed.
  fireEvent.changeText(screen.getByTestId('multi-select-search'), 'RE');
  const choose = (name: string) =>
    act(async () => fireEvent.press(screen.getByTestId(`multi-select-item-${name}`)));
  await choose('red');
  await choose('green');
  await choose('red');
  const values = blockAction.mock.calls.map(([event]) => (event as { value: unknown }).value);
  // Each call holds the whole choice, not the change: the second press on red takes it out and
  // leaves green.
  expect(values).toEqual([['Red'], ['Red', 'Green'], ['Green']]);
  expect(screen.getByText('1 selecteds')).toBeTruthy();
});

it('reports a single choice again though it stands already', async () => {
  const accessory = {
    type: 'select_input',
    actionId: 'colour',
    options: [{ text: words('Red'), value: 'r' }],
  };
  const blockAction = show({ type: 'section', accessory });
  // The second round picks what is already chosen. `useControl` doesn't compare it with the
  // present value, so the count still goes up to 2.
  for (const count of [1, 2]) {
    fireEvent.press(screen.getByTestId('block-colour'));
    await act(async () => fireEvent.press(screen.getByTestId('multi-select-item-red')));
    expect(blockAction).toHaveBeenCalledTimes(count);
  }
});
