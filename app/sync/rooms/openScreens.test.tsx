/*
 * Runs leaveScreens against a real navigation tree whose screens draw nothing. Each case writes
 * its stacks as short strings, which become the initial state of a container. Afterwards the root
 * state is read back into such strings and compared, together with the answer and the count of
 * LED_AWAY events. The container has to be rendered first, since leaveScreens finds no stacks
 * until the navigation ref is ready.
 */
import {
  createNavigatorFactory,
  NavigationContainer,
  type NavigationState,
  type PartialState,
  StackRouter,
  useNavigationBuilder,
} from '@react-navigation/native';
import { act, render } from '@testing-library/react-native';

import { AppEventEmitter } from '@/lib/appEvents';
import { navigationRef } from '@/navigation/NavigationService';

import { leaveScreens } from './openScreens';

type State = NavigationState | PartialState<NavigationState>;

/** A real stack that draws nothing but the navigators within it. */
const createStack = createNavigatorFactory(function Stack(props: any) {
  const { state, descriptors, NavigationContent } = useNavigationBuilder(StackRouter, props);
  // Every route is rendered, not just the top one: findNavigators passes over a state without a
  // key, and a nested stack gets its key when it mounts. Otherwise the chats beneath a sheet would
  // be missed.
  return <NavigationContent>{state.routes.map(({ key }) => descriptors[key]!.render())}</NavigationContent>;
}) as () => any;

const Empty = () => null;
const SCREENS = [
  'RoomsListView',
  'RoomView',
  'RoomActionsView',
  'SelectListView',
  'CreateChannelView',
  'ShareView',
];

function stackOf(names: Record<string, () => React.JSX.Element | null>) {
  // Made once per navigator, outside the component. Within the render it would be a new component
  // type each time, and React would mount the stack afresh.
  const Stack = createStack();
  return function Navigator() {
    return (
      <Stack.Navigator>
        {Object.entries(names).map(([name, component]) => (
          <Stack.Screen key={name} name={name} component={component} />
        ))}
      </Stack.Navigator>
    );
  };
}

const screens = Object.fromEntries(SCREENS.map((name) => [name, Empty]));
const Root = stackOf({ ChatsStackNavigator: stackOf(screens), ModalStackNavigator: stackOf(screens) });

/** A screen is written as its name with its room, as "RoomView gone". */
const toState = (stack: string[]) => ({
  routes: stack.map((screen) => {
    // 'RoomView gone thread' becomes rid 'gone' and tmid 'thread'. No index is given, so the
    // router takes the last screen as the one on top.
    const [name = '', rid, tmid] = screen.split(' ');
    return { name, params: rid ? { rid, tmid } : undefined };
  }),
});

/**
 * A room's own screen has an undefined tmid, which the filter drops, so 'RoomView gone' reads back
 * as it was written.
 */
const read = (state: State | undefined): string[] =>
  state?.routes.map(({ name, params }) =>
    [name, ...Object.values(params ?? {}).filter((value) => typeof value === 'string')].join(' '),
  ) ?? [];

const onLedAway = jest.fn();
AppEventEmitter.on('LED_AWAY', onLedAway);

const LIST = 'RoomsListView';

// There is one list in left for each root route that remains. SelectListView has no rid and shares
// the fate of the screen below it, so it goes along with 'RoomActionsView gone'.
test.each([
  {
    name: 'a room goes with all that is about it',
    chats: [LIST, 'RoomView gone', 'RoomView gone thread', 'RoomActionsView gone', 'SelectListView'],
    left: [[LIST]],
    isLedAway: true,
  },
  {
    name: 'whoever has gone on from it to another room stays there',
    chats: [LIST, 'RoomView gone', 'RoomView other', 'RoomActionsView other'],
    left: [[LIST, 'RoomView other', 'RoomActionsView other']],
  },
  {
    name: 'from a room that was opened in another one, the way leads back there',
    chats: [LIST, 'RoomView other', 'RoomView gone', 'RoomActionsView gone'],
    left: [[LIST, 'RoomView other']],
    isLedAway: true,
  },
  {
    name: 'beside the list its place stays, and so does a form in a sheet',
    chats: ['RoomView gone', 'RoomView gone thread'],
    sheet: ['CreateChannelView'],
    left: [['RoomView'], ['CreateChannelView']],
  },
  {
    name: 'a sheet about it goes as a whole',
    chats: ['RoomView gone'],
    sheet: ['RoomActionsView gone', 'SelectListView'],
    left: [['RoomView']],
    isLedAway: true,
  },
  {
    name: 'files that wait to be sent there stay with their user',
    chats: [LIST, 'RoomView gone'],
    sheet: ['ShareView gone'],
    left: [[LIST], ['ShareView gone']],
  },
  {
    name: 'a room that is not open changes nothing',
    chats: [LIST, 'RoomView other'],
    left: [[LIST, 'RoomView other']],
    isOpen: false,
  },
])('$name', ({ chats, sheet, left, isLedAway = false, isOpen = true }) => {
  onLedAway.mockClear();
  const routes = [{ name: 'ChatsStackNavigator', state: toState(chats) }];
  if (sheet) routes.push({ name: 'ModalStackNavigator', state: toState(sheet) });
  render(
    <NavigationContainer ref={navigationRef} initialState={{ routes }}>
      <Root />
    </NavigationContainer>,
  );
  let wasOpen;
  // The answer is carried out through the variable, and void keeps the boolean from being returned
  // to act, which expects nothing or a promise.
  act(() => void (wasOpen = leaveScreens(['gone'])));
  expect(wasOpen).toBe(isOpen);
  expect(navigationRef.getRootState()?.routes.map(({ state }) => read(state))).toEqual(left);
  expect(onLedAway).toHaveBeenCalledTimes(isLedAway ? 1 : 0);
});
