/*
 * Renders attachments, reactions and thread summaries with the real store and a message context,
 * then presses them as a reader would. Whatever would leave the message ends in a mocked
 * `openLink`. Nothing here clears its calls between tests, so the quote test, which expects none,
 * has to come before those that cause some, and these look only at the last call. The functions
 * that shorten counts and fade colours are checked directly.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { Provider } from 'react-redux';

import { setLanguage } from '@/i18n';
import { openLink } from '@/navigation/openLink';
import { store } from '@/store';

import { MessageContext, type MessageContextValue } from '../MessageContext';
import { Attachments } from './Attachments';
import { fadeColor } from './fadeColor';
import { Reactions } from './Reactions';
import { shortCount, ThreadSummary } from './ThreadSummary';

// A bare host element takes the place of the native picture, so that the tree can be rendered
// without the native module.
jest.mock('expo-image', () => ({ Image: 'Image' }));
jest.mock('@/navigation/openLink', () => ({ openLink: jest.fn() }));

// Some names expected below, such as 音频 for a clip, come from the translations and hold in this
// language only.
beforeAll(() => setLanguage('zh-CN'));

const user = { id: 'me', username: 'alice', token: 'secret' };

/**
 * `context` is spread last, so a test can add callbacks or replace the user and the server. By
 * default a.example is the user's own server, and b.example in the tests below is another one.
 */
const draw = (part: ReactElement, context: Partial<MessageContextValue> = {}) =>
  render(
    <Provider store={store}>
      <MessageContext value={{ user, baseUrl: 'https://a.example', ...context }}>{part}</MessageContext>
    </Provider>,
  );

it('leads from a quote to the quoted message', () => {
  const jumpToMessage = jest.fn();
  const quote = { message_link: 'https://a.example/x?msg=1', author_name: 'bob', text: '**好**' };
  draw(<Attachments attachments={[quote]} />, { jumpToMessage });
  // Found without its asterisks: the quoted text has been through Markdown.
  fireEvent.press(screen.getByText('好'));
  expect(jumpToMessage).toHaveBeenCalledWith(quote.message_link);
  expect(openLink).not.toHaveBeenCalled();
});

// A description wins over the title. For a clip it is the length in seconds instead, so '7'
// becomes part of the name.
it.each([
  ['lamp.png', { title: 'lamp.png', image_url: '/a' }],
  ['新样品', { title: 'lamp.png', image_url: '/a', description: '新样品' }],
  ['音频 7″', { title: 'voice.m4a', audio_url: '/a', description: '7' }],
  ['报价.pdf', { title: '报价.pdf', type: 'file', title_link: '/a' }],
])('names %s where it is quoted without words', (name, attachment) => {
  // With an empty text, the quote has only the attachment nested in it to take its words from.
  const quote = { message_link: 'https://a.example/x?msg=1', author_name: 'bob', text: '' };
  draw(<Attachments attachments={[{ ...quote, attachments: [attachment] }]} />);
  expect(screen.getByText(name)).toBeTruthy();
});

it('leaves a caption to the name of its message, unless there is something to press in it', () => {
  const file = { title: '报价.pdf', type: 'file', title_link: '/a' };
  draw(<Attachments attachments={[{ ...file, description: '新样品' }]} />);
  // Hidden elements are left out of the search, so this asks what a screen reader would come upon,
  // not what is drawn.
  expect(screen.queryByText('新样品', { includeHiddenElements: false })).toBeNull();
  // `screen` follows the latest render, so the caption drawn before can't be found in place of
  // this one.
  draw(<Attachments attachments={[{ ...file, description: '见 https://a.example/b' }]} />);
  expect(screen.getByText('https://a.example/b', { includeHiddenElements: false })).toBeTruthy();
});

// Markdown would make the first bold and the second a heading, and both would lose characters.
it.each(['__init__.py', '# 第一章.docx'])('shows the name %s of a file as it is', (title) => {
  draw(<Attachments attachments={[{ title, type: 'file', title_link: '/a' }]} />);
  expect(screen.getByText(title)).toBeTruthy();
});

// The second type differs in case and has a parameter, so comparing the whole string with
// 'image/svg+xml' would not be enough.
it.each(['image/svg+xml', 'image/SVG+xml; charset=utf-8'])(
  'shows a drawing of the type %s as a file: one of few letters can take for ever to be drawn',
  (image_type) => {
    draw(<Attachments attachments={[{ title: '图.svg', image_url: 'https://b.example/a', image_type }]} />);
    expect(screen.queryByTestId('message-image')).toBeNull();
    fireEvent.press(screen.getByText('图.svg'));
    expect(openLink).toHaveBeenLastCalledWith('https://b.example/a', 'light');
  },
);

// A file on another server, and a page on the user's own that has no file type: both addresses
// must reach `openLink` unchanged.
it.each([
  ['https://b.example/a', 'file', 'https://b.example/a'],
  ['https://a.example/page', undefined, 'https://a.example/page'],
])('opens %s of type %s at %s', (title_link, type, address) => {
  draw(<Attachments attachments={[{ title: '打开', title_link, type }]} />);
  fireEvent.press(screen.getByText('打开'));
  expect(openLink).toHaveBeenLastCalledWith(address, 'light');
});

it('toggles a reaction, tells who reacted, and marks the own one', () => {
  const onReactionPress = jest.fn();
  const onReactionLongPress = jest.fn();
  const reactions = [
    { _id: '1', emoji: ':thumbsup:', usernames: ['alice', 'bob'] },
    { _id: '2', emoji: ':heart:', usernames: ['bob'] },
  ];
  draw(<Reactions reactions={reactions} />, { onReactionPress, onReactionLongPress });
  const mine = screen.getByTestId('message-reaction-:thumbsup:');
  fireEvent.press(mine);
  fireEvent(mine, 'longPress');
  expect(onReactionPress).toHaveBeenCalledWith(':thumbsup:');
  expect(onReactionLongPress).toHaveBeenCalled();
  expect(screen.getByText('👍')).toBeTruthy();
  // The own reaction is known by the username: alice stands only in the first list, so one of the
  // two buttons is selected.
  expect(screen.getAllByRole('button', { selected: true })).toHaveLength(1);
});

it('tells the host whether the thread was followed', () => {
  const toggleFollowThread = jest.fn();
  const item = { id: 't', tcount: 3, replies: ['me'] };
  draw(<ThreadSummary item={item} userId="me" toggleFollowThread={toggleFollowThread} />);
  fireEvent.press(screen.getByTestId('thread-follow-t'));
  // `true` is the state before the press, as 'me' is among the replies. The host is not handed the
  // state that is wanted.
  expect(toggleFollowThread).toHaveBeenCalledWith(true, 't');
});

it('shortens large counts', () => {
  // The steps lie at 100 and 1000: 99 is still written out, 100 to 999 become '+99', and 1000
  // becomes '+999'.
  expect([99, 100, 999, 1000].map(shortCount)).toEqual(['99', '+99', '+99', '+999']);
});

// The amount is taken off the opacity: 1 - 0.8 leaves 0.20, while 0.5 - 0.8 would be negative and
// stops at 0.00. What can't be read as a colour gives undefined.
it.each([
  ['#ff0000', 'rgba(255,0,0,0.20)'],
  ['rgba(0, 128, 0, 0.5)', 'rgba(0,128,0,0.00)'],
  ['no colour', undefined],
])('fades %s to %s', (color, faded) => {
  expect(fadeColor(color, 0.8)).toBe(faded);
});
