import { renderHook } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { MessageStatus } from '@/lib/messageStatus';
import { announce } from '@/platform/announce';
import type { MessageHost } from '@/screens/message/MessageHost';
import { setLocalAuthenticated } from '@/store/actions/login';
import { setRoomInFront } from '@/store/actions/room';
import { createStore } from '@/store/createStore';

import type { RecordEntry } from './entries';
import { useArrivals } from './useArrivals';

jest.mock('@/platform/announce', () => ({ announce: jest.fn() }));

type Row = RecordEntry['record'];

const host: MessageHost = {
  user: { id: 'me' },
  baseUrl: '',
  timeFormat: '[早上]',
  ignored: ['loud'],
  translationLanguage: 'zh',
};
const PEOPLE = { li: '李雷', loud: '王五', me: '我' };

let time = 0;
const row = (author: keyof typeof PEOPLE, msg: string, more: object = {}) =>
  ({ id: `${++time}`, ts: new Date(time), u: { _id: author, name: PEOPLE[author] }, msg, ...more }) as Row;

function enter(shown: Row[]) {
  const { store } = createStore();
  store.dispatch(setLocalAuthenticated(true));
  store.dispatch(setRoomInFront({ rid: 'r' }));
  const rows = [...shown];
  const { rerender } = renderHook((now: Row[]) => useArrivals(now, false, host, { rid: 'r' }), {
    initialProps: rows,
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  });
  return (...news: Row[]) => {
    jest.mocked(announce).mockClear();
    rerender([...rows, ...news]);
    return jest.mocked(announce).mock.calls.map(([text]) => text);
  };
}

test('what comes is said as the screen shows it, and of several how many', () => {
  const receive = enter([row('li', '旧的')]);
  const translated = {
    autoTranslate: true,
    translations: [{ language: 'zh', value: '你好 @han' }],
    mentions: [{ _id: 'han', username: 'han', name: '韩梅' }],
  };
  expect(receive(row('li', 'Hi @han', translated))).toEqual(['来自李雷 的消息 早上: 你好 @韩梅']);
  expect(receive(row('loud', '听我说'))).toEqual([]);
  expect(receive(row('li', '一'), row('loud', '喂'), row('li', '二'), row('me', '三'))).toEqual([
    '2 条新消息, 来自李雷 的消息 早上: 二',
  ]);
});

test('a text that the server refuses is said once, each time that it was sent', () => {
  const receive = enter([row('li', '旧的'), row('me', '上周的', { status: MessageStatus.ERROR })]);
  const own = row('me', '今晚见', { status: MessageStatus.TEMP });
  const becomes = (status: MessageStatus) => receive(Object.assign(own, { status }));
  const told = ['未发送: 来自我 的消息 早上: 今晚见'];
  expect(becomes(MessageStatus.TEMP)).toEqual([]);
  expect(becomes(MessageStatus.ERROR)).toEqual(told);
  expect(becomes(MessageStatus.ERROR)).toEqual([]);
  expect(becomes(MessageStatus.TEMP)).toEqual([]);
  expect(becomes(MessageStatus.ERROR)).toEqual(told);
});
