/*
 * Tests the web application's view against a mock of react-native-webview that keeps the latest
 * props and notes what is done to it. Each test renders the component, calls the kept handlers as
 * the native side would, and looks at the listeners, the counts or the injected scripts.
 */
import { runInNewContext } from 'node:vm';
import { act, render } from '@testing-library/react-native';
import { BackHandler, Linking } from 'react-native';

import { WebApp } from './webApp';

/**
 * Outlives each test, as `clearAllMocks` resets only mock functions. Jest lifts the factory below
 * above the imports and lets it use outer variables only if their names begin with "mock".
 */
const mockView = { props: {} as any, scripts: [] as string[], opened: 0, wentBack: 0 };
jest.mock('react-native-webview', () => ({
  WebView: ({ ref, ...props }: any) => {
    // With no dependencies this counts mounts, not renders, so a changed `key` shows as one more.
    require('react').useEffect(() => void mockView.opened++, []);
    require('react').useImperativeHandle(ref, () => ({
      injectJavaScript: (script: string) => mockView.scripts.push(script),
      goBack: () => mockView.wentBack++,
    }));
    mockView.props = props;
    return null;
  },
}));

const ORIGIN = 'https://discover.example.com';

const listeners = { onLoad: jest.fn(), onMessage: jest.fn(), onFile: jest.fn(), onFailure: jest.fn() };
const storing = { begun: '', denied: '' };
const open = (changes: object = {}) =>
  render(
    <WebApp
      url={`${ORIGIN}/index.html`}
      title=""
      storing={storing}
      isInFront={() => true}
      {...listeners}
      {...changes}
    />,
  );

beforeEach(() => jest.clearAllMocks());

test('only pages of the web application are heard and spoken to', () => {
  // Both kinds of quotes and a line separator would break a script that took the text in
  // unescaped.
  const onMessage = jest.fn((_text: string, post: (text: string) => void) => post(`"'\u2028 answer`));
  const { onLoad } = listeners;
  open({ onMessage });

  // The first only begins with the right origin, the second differs in its scheme, and the last
  // two are no addresses at all.
  for (const url of [`${ORIGIN}.evil.example/`, 'http://discover.example.com/', 'null', '']) {
    act(() => {
      mockView.props.onLoadEnd({ nativeEvent: { url } });
      mockView.props.onMessage({ nativeEvent: { url, data: 'question' } });
    });
  }
  expect(onLoad.mock.calls).toEqual(Array(4).fill([undefined, false]));
  expect(onMessage).not.toHaveBeenCalled();

  act(() => mockView.props.onMessage({ nativeEvent: { url: `${ORIGIN}/index.html#/a`, data: 'question' } }));
  // The page may have moved on before the answer arrives.
  const hear = (origin: string) => {
    const dispatchEvent = jest.fn();
    class MessageEvent {
      constructor(
        readonly type: string,
        readonly init: { data: string },
      ) {}
    }
    const page = { location: { origin }, window: { dispatchEvent }, MessageEvent };
    // The scripts run as they would in a page of the given origin; this one offers `window` alone
    // to listen on.
    mockView.scripts.forEach((script) => runInNewContext(script, page));
    return dispatchEvent.mock.calls.map(([event]) => event.init.data);
  };
  expect(hear(ORIGIN)).toEqual([`"'\u2028 answer`]);
  expect(hear('https://elsewhere.example')).toEqual([]);
});

test.each(['onContentProcessDidTerminate', 'onRenderProcessGone'])(
  'a page that the system ended opens anew: %s',
  (event) => {
    open();
    const { opened } = mockView;
    act(() => mockView.props[event]());
    expect(mockView.opened).toBe(opened + 1);
  },
);

test("an error that the web application's server sends is no page of the application", () => {
  open();
  const load = () => act(() => mockView.props.onLoadEnd({ nativeEvent: { url: `${ORIGIN}/index.html` } }));
  // The refusal counts for one load: the first is reported as not the application's, the second as
  // its own again.
  act(() => mockView.props.onHttpError({ nativeEvent: { statusCode: 502 } }));
  load();
  load();
  expect(listeners.onLoad.mock.calls.map(([, isOwn]) => isOwn)).toEqual([false, true]);
});

test('only in front a page takes the "back" of the system, and hands addresses to it', () => {
  const openURL = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  const addEventListener = jest.spyOn(BackHandler, 'addEventListener');
  const isInFront = jest.fn(() => false);
  open({ isInFront });
  act(() => mockView.props.onNavigationStateChange({ canGoBack: true }));
  // The handler is registered only once the page can go back, so the state change above has to
  // come first.
  const pressBack = () => act(() => void (addEventListener.mock.lastCall![1] as () => boolean)());
  const leadsInside = (url: string) => mockView.props.onShouldStartLoadWithRequest({ url });

  pressBack();
  expect(['https://elsewhere.example/', 'tel:10086'].map(leadsInside)).toEqual([true, false]);
  expect([mockView.wentBack, openURL.mock.calls]).toEqual([0, []]);
  isInFront.mockReturnValue(true);
  pressBack();
  expect(leadsInside('tel:10086')).toBe(false);
  expect([mockView.wentBack, openURL.mock.calls]).toEqual([1, [['tel:10086']]]);
});
