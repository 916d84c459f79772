/*
 * Drives the mounted list with presses and typed search text, and checks which ids reach
 * `nextAction`. `open` renders the screen with a mocked navigation object, so the header button
 * exists only inside the options set there. The function it returns renders that button, presses
 * it and reads the choice handed over.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { store } from '@/store';

import { SelectListView } from './SelectListView';
import type { SelectListItem, SelectListParams } from './types';

const items: SelectListItem[] = [
  { rid: 'r1', name: 'one' },
  { rid: 'r2', name: 'two', fname: '第二间' },
  { rid: 'r3', name: 'last', alert: true },
];

// The list draws its rows in batches, by timers that would go off between two steps of a test.
beforeEach(() => jest.useFakeTimers());

/** Answers what "Next" hands on. */
function open(params: Partial<SelectListParams>) {
  const nextAction = jest.fn();
  const setOptions = jest.fn();
  const props: any = {
    navigation: { setOptions },
    route: { params: { title: 'Leave_Team', data: items, nextAction, ...params } },
  };
  render(
    <Provider store={store}>
      <SelectListView {...props} />
    </Provider>,
  );
  return async () => {
    // The last call counts: the screen sets its options anew when the selection changes, and an
    // earlier button would hand over an older choice.
    render(setOptions.mock.lastCall[0].headerRight());
    await act(async () => fireEvent.press(screen.getByTestId('select-list-view-submit')));
    return nextAction.mock.lastCall[0];
  };
}
const press = (...names: string[]) =>
  names.forEach((name) => fireEvent.press(screen.getByTestId(`select-list-view-item-${name}`)));

// Choices come in the order of the presses, not of the list: two, one, last gives r2, r1, since an
// item with `alert` only calls `showAlert`. A second press takes a choice back, but with radio
// buttons it stays.
it.each([
  { isRadio: false, presses: [], chosen: [] },
  { isRadio: false, presses: ['two', 'one', 'last'], chosen: ['r2', 'r1'] },
  { isRadio: false, presses: ['two', 'one', 'two'], chosen: ['r1'] },
  { isRadio: true, presses: ['two', 'one', 'one'], chosen: ['r1'] },
])('with isRadio $isRadio, pressing $presses chooses $chosen', async ({ isRadio, presses, chosen }) => {
  const showAlert = jest.fn();
  const next = open({ isRadio, showAlert });
  press(...presses);
  expect(showAlert).toHaveBeenCalledTimes(presses.includes('last') ? 1 : 0);
  expect(await next()).toEqual(chosen);
});

it('keeps a choice through a search that no longer shows it', async () => {
  const next = open({ onSearch: async () => [{ rid: 'r4', name: 'four' }] });
  press('one');
  await act(async () => fireEvent.changeText(screen.getByTestId('select-list-view-search'), 'f'));
  expect(screen.queryByTestId('select-list-view-item-one')).toBeNull();
  press('four');
  expect(await next()).toEqual(['r1', 'r4']);
});
