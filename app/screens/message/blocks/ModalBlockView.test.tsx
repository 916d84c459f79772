/*
 * Drives a form from opening to leaving through the real store and sync code, with
 * requestInteraction as the one mocked end. A test queues the app's answer first, then presses a
 * header button, and reads either the screen or the last request sent. Screen stands in for the
 * navigator: it draws the header that the view hands to setOptions, so its buttons can be pressed.
 * The context is set once while the module loads, since the view takes it when it mounts. The last
 * test skips the view and checks which events lead to navigation at all.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { type ReactNode, useState } from 'react';
import { Provider } from 'react-redux';

import { i18n } from '@/i18n';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { generateTriggerId, handlePayloadUserInteraction } from '@/sync/blocks';
import { type ServerContext, setContext } from '@/sync/context';

import { ModalBlockView } from './ModalBlockView';

// The factory requires its module inside itself because Jest lifts this call above the imports,
// where no imported name is ready yet.
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);

/**
 * Just the parts of a request that the tests look into.
 */
type Sent = { type: string; triggerId: string; payload: { view: { state: object } } };

const requestInteraction = jest.fn<Promise<object>, [string, Sent]>();
// This must happen before any render: the view calls getContext once, on mounting, and sends
// nothing without a context.
setContext({ server: 'https://chat.example', client: { requestInteraction } } as unknown as ServerContext);
// A full reset also drops answers queued with the Once methods, so one that a test leaves unused
// cannot reach the next test.
beforeEach(() => requestInteraction.mockReset());

const words = (text: string) => ({ type: 'plain_text', text });
/**
 * Block and action get different names, so that a state grouped under the wrong one of the two
 * fails the comparison.
 */
const field = (actionId: string, initialValue?: string) => ({
  type: 'input',
  blockId: `${actionId}-block`,
  label: words(`${actionId} label`),
  element: { type: 'plain_text_input', actionId, initialValue },
});
const makeView = (...blocks: object[]) => ({
  id: 'view',
  title: words('Form'),
  close: { text: words('Leave') },
  submit: { text: words('Send') },
  blocks,
});

type Header = Partial<Record<'headerLeft' | 'headerRight', () => ReactNode>>;

/** The screen below its header, as the navigator shows them. */
function Screen({ dispatch, data }: { dispatch: () => void; data: object }) {
  // Keeping the options as state makes each setOptions call draw the header anew, with the buttons
  // that the tests press.
  const [header, setOptions] = useState<Header>({});
  // State holds one navigation object for the life of the screen. The view's layout effect depends
  // on it and calls setOptions, so a new object on each render would set options, render and run
  // the effect again without end.
  const [navigation] = useState({
    // The form stands at index 1, above home, so leaving takes the path that dispatches a pop and
    // never needs goBack.
    getState: () => ({ key: 'stack', routes: [{ key: 'home' }, { key: 'form' }] }),
    dispatch,
    setOptions,
  });
  const route = { key: 'form', name: 'ModalBlockView', params: { data } };
  return (
    <>
      {header.headerLeft?.()}
      {header.headerRight?.()}
      <ModalBlockView navigation={navigation as never} route={route as never} />
    </>
  );
}

function open(...blocks: object[]) {
  // The mock records the departure but removes nothing, so the form can still be looked at after a
  // test has left it.
  const leave = jest.fn();
  const data = { triggerId: 't', viewId: 'view', appId: 'app', view: makeView(...blocks) };
  render(
    <Provider store={store}>
      <Screen dispatch={leave} data={data} />
    </Provider>,
  );
  // The async act waits until the promises started by the press have settled, so a test can look
  // at the result right after awaiting it.
  const press = (testID: string) => act(async () => fireEvent.press(screen.getByTestId(testID)));
  return {
    leave,
    submit: () => press('submit-modal-uikit'),
    cancel: () => press('close-modal-uikit'),
  };
}

/** The app's reply to the next request, which names the request's own trigger. */
const reply = (answer?: object, isRefused = false) =>
  requestInteraction.mockImplementationOnce(async (_, { triggerId }) => ({
    isRefused,
    reply: answer && { triggerId, viewId: 'view', ...answer },
  }));
const type = (actionId: string, text: string) =>
  fireEvent.changeText(screen.getByTestId(`block-${actionId}`), text);
const valueOf = (actionId: string) => screen.getByTestId(`block-${actionId}`).props.value;
const lastState = () => requestInteraction.mock.lastCall![1].payload.view.state;

describe('a form', () => {
  it('keeps what was entered through errors, an update and a failure, and goes when it is done', async () => {
    const { submit, leave } = open(field('name'), field('count', '1'));
    type('name', 'Lamp');

    // The complaint is keyed by action, not by block, and arrives in a reply that counts as
    // refused.
    reply({ type: 'errors', errors: { count: 'Too few' } }, true);
    await submit();
    expect(lastState()).toEqual({ 'name-block': { name: 'Lamp' }, 'count-block': { count: '1' } });
    expect(screen.getByText('Too few')).toBeTruthy();

    // Any new entry for an action takes away its complaint at once, without asking the app.
    type('count', '5');
    expect(screen.queryByText('Too few')).toBeNull();

    // The new view drops name, offers 2 for count and adds reason. What was typed wins over the
    // offer, so count stays 5, while reason had no value yet and starts with none.
    reply({ type: 'modal.update', view: makeView(field('count', '2'), field('reason', 'none')) });
    await submit();
    expect([valueOf('count'), valueOf('reason')]).toEqual(['5', 'none']);

    // A refusal whose reply has no type is a plain failure: the form must neither close nor lose
    // anything.
    requestInteraction.mockResolvedValueOnce({ isRefused: true, reply: { success: false } });
    await submit();
    expect(leave).not.toHaveBeenCalled();
    expect(valueOf('count')).toBe('5');
    // The update took the name field off the screen, yet Lamp is still sent, because values
    // outlive the fields they came from.
    expect(lastState()).toMatchObject({ 'name-block': { name: 'Lamp' }, 'reason-block': { reason: 'none' } });

    reply({ type: 'modal.close' });
    await submit();
    // Source and target tie the pop to this form in this stack, whatever may lie on top of it.
    expect(leave).toHaveBeenCalledWith(expect.objectContaining({ source: 'form', target: 'stack' }));
  });

  it('stays open when the stream brought the errors before the reply', async () => {
    const { submit, leave } = open(field('name'));
    // The same answer comes twice, first as an event and then as the reply. The early one must not
    // make the submission look finished when the reply follows.
    requestInteraction.mockImplementationOnce(async (_, { triggerId }) => {
      const answer = { triggerId, viewId: 'view', errors: { name: 'Missing' } };
      act(() => void handlePayloadUserInteraction('errors', answer));
      return { isRefused: false, reply: { type: 'errors', ...answer } };
    });
    await submit();
    expect(leave).not.toHaveBeenCalled();
    expect(screen.getByText('Missing')).toBeTruthy();
  });

  it('sends one submission for two quick presses', async () => {
    const { submit } = open(field('name'));
    // The promise's own resolve takes the place of this stub, so the request stays under way until
    // the test answers it, and the second press falls into that time.
    let answer = (_: object) => {};
    requestInteraction.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    await submit();
    await submit();
    expect(requestInteraction).toHaveBeenCalledTimes(1);
    // Settling the request inside act lets the form's last state changes happen before the test
    // ends.
    await act(async () => answer({ isRefused: false }));
  });

  it('sends the choice of a menu among its values, also when the app could not be told', async () => {
    const options = [{ text: words('Red'), value: 'red' }];
    const menu = { type: 'static_select', actionId: 'colour', options };
    const { submit } = open({ type: 'actions', blockId: 'b', elements: [menu] });
    // The rejection meets the request that reports the choice. The submission below must still
    // carry red, since keeping a value does not depend on telling the app.
    requestInteraction.mockRejectedValueOnce(new Error('offline'));
    fireEvent.press(screen.getByTestId('block-colour'));
    await act(async () => fireEvent.press(screen.getByTestId('multi-select-item-red')));
    expect(requestInteraction.mock.lastCall![1]).toMatchObject({
      type: 'blockAction',
      actionId: 'colour',
      payload: { blockId: 'b', value: 'red' },
      container: { type: 'view', id: 'view' },
    });
    reply();
    await submit();
    expect(lastState()).toEqual({ b: { colour: 'red' } });
  });

  it('tells the app that it was left', async () => {
    const { cancel, leave } = open(field('count', '1'));
    // Without an answer the reply is undefined, which stands for an app that took the request and
    // had nothing to say.
    reply();
    await cancel();
    expect(leave).toHaveBeenCalledTimes(1);
    // Values that were never touched are reported too: count still holds the 1 it was opened with.
    const view = { id: 'view', state: { 'count-block': { count: '1' } } };
    expect(requestInteraction.mock.lastCall![1]).toMatchObject({
      type: 'viewClosed',
      payload: { isCleared: true, view },
    });
  });
});

describe('a date', () => {
  const picker = { type: 'datepicker', actionId: 'day', initial_date: '2026-03-31' };

  it('is a day here, and changes only by a choice', async () => {
    const { submit } = open({ ...field('day'), element: picker });
    // Months count from zero, so 2 is March. The date is built from local parts because parsing
    // the bare text would give midnight UTC, which is still 30 March west of Greenwich.
    const dayShown = () => screen.getByText(new Date(2026, 2, 31).toLocaleDateString(i18n.locale));
    expect(dayShown()).toBeTruthy();
    fireEvent.press(screen.getByTestId('block-day'));
    fireEvent.press(screen.getByTestId('calendar-next-month'));
    // Turning the page and then closing by the backdrop chooses nothing, so 31 March must still be
    // shown.
    fireEvent(screen.getByTestId('calendar-backdrop'), 'responderRelease', { preventDefault() {} });
    expect(dayShown()).toBeTruthy();

    fireEvent.press(screen.getByTestId('block-day'));
    fireEvent.press(screen.getByTestId('calendar-day-2026-03-09'));
    reply();
    await submit();
    expect(lastState()).toEqual({ 'day-block': { day: '2026-03-09' } });
  });
});

it('opens one form for one trigger, and none for an unknown one', async () => {
  const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation(() => {});
  // The trigger is issued for the app, and that is where the appId expected below comes from,
  // since the events do not name it.
  const triggerId = generateTriggerId('app');
  const answer = { view: makeView() };
  handlePayloadUserInteraction('modal.open', { triggerId, ...answer });
  // The first opening uses the trigger up, so the same event again must not open a second form.
  handlePayloadUserInteraction('modal.open', { triggerId, ...answer });
  handlePayloadUserInteraction('modal.open', { triggerId: 'unknown', ...answer });
  await waitFor(() => expect(navigate).toHaveBeenCalledTimes(1));
  // The viewId is the id of the view itself, as the event carries none of its own.
  const data = { triggerId, viewId: 'view', appId: 'app', ...answer };
  expect(navigate).toHaveBeenCalledWith('ModalBlockView', { data });
});
