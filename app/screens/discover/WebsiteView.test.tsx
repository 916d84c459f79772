/*
 * Mounts `WebsiteView` in real drawer and stack navigators, with the web page itself replaced by a
 * mock that records its props. The tests play the page by calling those props: `say` sends a
 * message, `onLoad` and `onFailure` report how loading went. They then look at the routes, the
 * header option, or the dispatched actions. `open` starts each test with "/a" on top of an empty
 * first screen.
 */
import {
  createNavigationContainerRef,
  createNavigatorFactory,
  DrawerActions,
  DrawerRouter,
  NavigationContainer,
  StackActions,
  StackRouter,
  useNavigationBuilder,
} from '@react-navigation/native';
import { act, render } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import * as alert from '@/platform/alert';
import { BASE_API_URL } from '@/platform/buildSettings';
import type { WebAppProps } from '@/platform/webApp.types';
import { store } from '@/store';
import { setLocalAuthenticated } from '@/store/actions/login';
import { selectServerSuccess } from '@/store/actions/server';
import { goRoom } from '@/sync/rooms/goRoom';

import { WebsiteView } from './WebsiteView';

// Opening a room is only recorded, so the tests can tell whether a page got that far.
jest.mock('@/sync/rooms/goRoom', () => ({ goRoom: jest.fn() }));

/**
 * Holds the latest props of each page by the part of its address behind "#". The "mock" prefix is
 * required, as Jest refuses other outside variables in a mock factory.
 */
const mockPages: Record<string, WebAppProps> = {};
jest.mock('@/platform/webApp', () => ({
  WebApp: (props: WebAppProps) => {
    mockPages[props.url.split('#')[1]!] = props;
    return null;
  },
}));

const navigation = createNavigationContainerRef<any>();
/** A real navigator that draws nothing but its screens. */
const createNavigator = (router: any) =>
  (
    createNavigatorFactory(function Screens(props: any) {
      const { state, descriptors, NavigationContent } = useNavigationBuilder<any, any, any, any, any>(
        router,
        props,
      );
      // Renders every route rather than the focused one, so "/a" stays mounted below "/b" and can
      // still send messages.
      return (
        <NavigationContent>
          {state.routes.map(({ key }: any) => descriptors[key]!.render())}
        </NavigationContent>
      );
    }) as () => any
  )();
const Drawer = createNavigator(DrawerRouter);
const Stack = createNavigator(StackRouter);

const page = (path: string) => mockPages[path]!;
/**
 * Returns `post`, so that a test can see whether the page got an answer.
 */
const say = (path: string, message: object, post = jest.fn()) => {
  act(() => page(path).onMessage(JSON.stringify(message), post));
  return post;
};
/**
 * Reads the stack inside the drawer's first route. The first screen has no params and shows up as
 * undefined.
 */
const screens = () =>
  navigation.getRootState()!.routes[0]!.state!.routes.map(({ params }) => (params as any)?.page);

function open() {
  render(
    <Provider store={store}>
      <NavigationContainer ref={navigation}>
        <Drawer.Navigator>
          <Drawer.Screen name="DiscoverStackNavigator">
            {() => (
              <Stack.Navigator>
                <Stack.Screen name="DiscoverView">{() => null}</Stack.Screen>
                <Stack.Screen name="WebsiteView" component={WebsiteView} />
              </Stack.Navigator>
            )}
          </Drawer.Screen>
        </Drawer.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  act(() => navigation.dispatch(StackActions.push('WebsiteView', { page: '/a' })));
}

beforeEach(() => {
  // The store is shared by the tests, so a lock left by one must not reach the next.
  store.dispatch(setLocalAuthenticated(true));
  jest.clearAllMocks();
});

test('a page moves its user only while it is in front, and is answered at any time', () => {
  open();
  say('/a', { method: 'go', page: '/b' });
  // Each of these would change the routes or call `goRoom` if it were let through. They are tried
  // from a covered page, then with the app locked, then below the open drawer.
  const moves = [{ method: 'back' }, { method: 'go', page: '/c' }, { method: 'goRoom', username: 'li.lei' }];
  moves.forEach((move) => say('/a', move));
  act(() => void store.dispatch(setLocalAuthenticated(false)));
  moves.forEach((move) => say('/b', move));
  act(() => void store.dispatch(setLocalAuthenticated(true)));
  act(() => navigation.dispatch(DrawerActions.openDrawer()));
  moves.forEach((move) => say('/b', move));
  expect(screens()).toEqual([undefined, '/a', '/b']);
  expect(goRoom).not.toHaveBeenCalled();
  // Asking for the user moves nobody, so even the covered page "/a" gets its answer.
  expect(say('/a', { method: 'getUser' })).toHaveBeenCalledTimes(1);

  act(() => navigation.dispatch(DrawerActions.closeDrawer()));
  // With the drawer closed "/b" is in front again, and the same message now works.
  say('/b', { method: 'back' });
  expect(screens()).toEqual([undefined, '/a']);
});

test('a page without a title has a header until it can lead back by itself', () => {
  open();
  const hasHeader = () => navigation.getCurrentOptions() as { headerShown?: boolean };
  const load = (isOwn: boolean) => act(() => page('/a').onLoad(jest.fn(), isOwn));
  expect(hasHeader()).toMatchObject({ headerShown: true });
  load(true);
  expect(hasHeader()).toMatchObject({ headerShown: false });
  // A page that isn't the operator's own brings no way back, so the header must return.
  load(false);
  expect(hasHeader()).toMatchObject({ headerShown: true });
  // A message from the page counts as proof that it is the operator's own, even after a load that
  // said otherwise.
  say('/a', { method: 'getUser' });
  expect(hasHeader()).toMatchObject({ headerShown: false });
  act(() => page('/a').onFailure());
  expect(hasHeader()).toMatchObject({ headerShown: true });
});

test("whoever the operator's pages name is looked for at the operator's server only", () => {
  // A plain spy: actions still reach the store, which `askFor` needs to select the server.
  const dispatch = jest.spyOn(store, 'dispatch');
  const showAlert = jest.spyOn(alert, 'showAlert').mockReturnValue(0);
  const askFor = (server: string) => {
    act(() => void store.dispatch(selectServerSuccess(server)));
    // Clears what selecting the server has dispatched, so only the actions caused by the message
    // are returned. The mocked return value of `showAlert` survives this.
    jest.clearAllMocks();
    say('/a', { method: 'goRoom', username: 'li.lei' });
    // Whoever is asked agrees.
    act(() => void showAlert.mock.lastCall?.[0].buttons?.at(-1)?.onPress?.());
    return dispatch.mock.calls.map(([{ type, params }]: any) => [type, params]);
  };
  open();
  const path = 'direct/li.lei';
  // On another server the request becomes a deep link to the operator's host, and no room is
  // opened directly.
  expect(askFor('https://elsewhere.example.com')).toEqual([
    ['DEEP_LINKING_OPEN', { host: new URL(BASE_API_URL).host, path }],
  ]);
  expect(goRoom).not.toHaveBeenCalled();
  // On the operator's own server nothing is dispatched, and the room is opened right away.
  expect(askFor(BASE_API_URL)).toEqual([]);
  expect(goRoom).toHaveBeenCalledTimes(1);
});
