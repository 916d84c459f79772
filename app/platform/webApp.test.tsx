import { runInNewContext } from 'node:vm';
import { act, render } from '@testing-library/react-native';

import { WebApp } from './webApp';

const mockView = { props: {} as any, scripts: [] as string[], opened: 0 };
jest.mock('react-native-webview', () => ({
  WebView: ({ ref, ...props }: any) => {
    require('react').useEffect(() => void mockView.opened++, []);
    require('react').useImperativeHandle(ref, () => ({
      injectJavaScript: (script: string) => mockView.scripts.push(script),
    }));
    mockView.props = props;
    return null;
  },
}));

const ORIGIN = 'https://discover.example.com';

test('only pages of the web application are heard and spoken to', () => {
  const onMessage = jest.fn((_text: string, post: (text: string) => void) => post(`"'\u2028 answer`));
  const onLoad = jest.fn();
  const props = { url: `${ORIGIN}/index.html`, title: '', takesBack: false, onFailure: jest.fn() };
  render(<WebApp {...props} onLoad={onLoad} onMessage={onMessage} />);

  for (const url of [`${ORIGIN}.evil.example/`, 'http://discover.example.com/', 'null', '']) {
    act(() => {
      mockView.props.onLoadEnd({ nativeEvent: { url } });
      mockView.props.onMessage({ nativeEvent: { url, data: 'question' } });
    });
  }
  expect(onLoad).not.toHaveBeenCalled();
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
    mockView.scripts.forEach((script) => runInNewContext(script, page));
    return dispatchEvent.mock.calls.map(([event]) => event.init.data);
  };
  expect(hear(ORIGIN)).toEqual([`"'\u2028 answer`]);
  expect(hear('https://elsewhere.example')).toEqual([]);
});

test.each(['onContentProcessDidTerminate', 'onRenderProcessGone'])(
  'a page that the system ended opens anew: %s',
  (event) => {
    const listeners = { onLoad: jest.fn(), onMessage: jest.fn(), onFailure: jest.fn() };
    render(<WebApp url={`${ORIGIN}/index.html`} title="" takesBack={false} {...listeners} />);
    const { opened } = mockView;
    act(() => mockView.props[event]());
    expect(mockView.opened).toBe(opened + 1);
  },
);
