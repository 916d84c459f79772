/*
 * Draws whole messages with the app's own store and checks what a reader sees and can press. The
 * picture component is replaced by a bare element, so nothing is loaded and a test can read its
 * address or make it fail. Presses are followed through the callbacks that a host would pass in.
 * The store is shared, so what one test dispatches is still there in the next.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { setLanguage } from '@/i18n';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { setCustomEmojis } from '@/store/actions/customEmojis';
import { selectServerSuccess } from '@/store/actions/server';

import { Markdown, type MarkdownProps } from './Markdown';

jest.mock('expo-image', () => ({ Image: 'Image' }));

// The words looked for below are those of this language, so it has to be set before anything is
// drawn.
beforeAll(() => setLanguage('zh-CN'));

const draw = (msg: string, props: Partial<MarkdownProps> = {}) =>
  render(
    <Provider store={store}>
      <Markdown msg={msg} {...props} />
    </Provider>,
  );

const pictures = () =>
  screen.root.findAll(({ type }) => (type as unknown) === 'Image').map(({ props }) => props.source);

it('resolves the names that the message names, and no others', () => {
  const navToRoomInfo = jest.fn();
  // The name bob has to end where the Chinese word begins, and must not be found at the start of
  // bobby, which is not among the mentions.
  draw('@bob你好 @bobby @all #general', {
    mentions: [{ _id: 'b', username: 'bob', name: '王小明' }],
    channels: [{ _id: 'g', name: 'general' }],
    navToRoomInfo,
  });
  fireEvent.press(screen.getByText('@王小明'));
  fireEvent.press(screen.getByText('#general'));
  fireEvent.press(screen.getByText('@all'));
  expect(navToRoomInfo.mock.calls).toEqual([[{ t: 'd', rid: 'b' }], [{ t: 'c', rid: 'g' }]]);
  expect(screen.getByText('@王小明你好 @bobby @all #general')).toBeTruthy();
});

it('hands pressed links to the host', () => {
  const onLinkPress = jest.fn();
  draw('[公告](https://a.example/中)', { onLinkPress });
  fireEvent.press(screen.getByText('公告'));
  // The host gets the address escaped: the one character is three bytes in UTF-8.
  expect(onLinkPress).toHaveBeenCalledWith('https://a.example/%E4%B8%AD');
});

// A list has no last words at the top level to follow, so there the mark gets its own paragraph
// and no space before it.
it.each([
  ['好', '好 (已编辑)'],
  ['- 好', '(已编辑)'],
])('marks an edited %j', (msg, text) => {
  draw(msg, { isEdited: true });
  expect(screen.getByText(text)).toBeTruthy();
});

it("draws the server's own emojis as pictures, large when they stand alone", () => {
  store.dispatch(selectServerSuccess('https://a.example', '3.13.0'));
  store.dispatch(setCustomEmojis({ roger: { name: '收 到', extension: 'png' } }));
  // Plain objects inherit a property called constructor, which must not pass for an emoji of the
  // server.
  draw(':roger: :constructor:');
  // The file is called by the emoji's name and not by the key it is held under, with the space
  // escaped as %20.
  expect(pictures()).toEqual(['https://a.example/emoji-custom/%E6%94%B6%20%E5%88%B0.png']);
  expect(screen.getByText(/:constructor:/)).toBeTruthy();
});

it('loads only pictures with a whole address of the web', () => {
  // The second and third addresses name no host, and the last has brackets in its path.
  draw('![](https://a.example/x.png) ![](a.png) ![](/a.png) ![](https://a.example/x(1))');
  expect(pictures()).toEqual(['https://a.example/x.png']);
});

it('leaves a link in place of a picture that cannot be loaded', () => {
  const onLinkPress = jest.fn();
  draw('![草图](https://a.example/x.png)', { onLinkPress });
  const [picture] = screen.root.findAll(({ type }) => (type as unknown) === 'Image');
  // The bare element loads nothing, so the failure has to be sent by hand.
  fireEvent(picture!, 'error');
  fireEvent.press(screen.getByText('草图'));
  expect(onLinkPress).toHaveBeenCalledWith('https://a.example/x.png');
});

// Each row holds the message, the words shown in place of the picture and the address that a press
// hands over. The label comes first, then the link around it, then the picture's own address. A
// label of one space counts as none.
it.each([
  ['![效果图](https://a.example/a.jpg!w600)', '效果图', 'https://a.example/a.jpg!w600'],
  ['![](https://a.example/a,b.jpg)', 'https://a.example/a,b.jpg', 'https://a.example/a,b.jpg'],
  ['![ ](http://localhost/a.jpg)', 'http://localhost/a.jpg', 'http://localhost/a.jpg'],
  ['![图](a.jpg)', '图', undefined],
  ['![图](data:image/png;base64,AAAA)', '图', undefined],
  ['看 ![](data:image/png;base64,AAAA)', '看', undefined],
  ['[![图](https://a.example/a,b.jpg)](https://b.example)', '图', 'https://b.example'],
  ['[![](https://a.example/a,b.jpg)](https://b.example)', 'https://b.example', 'https://b.example'],
])('shows %j, which is not drawn, as %j', (msg, words, address) => {
  const onLinkPress = jest.fn();
  draw(msg, { onLinkPress });
  fireEvent.press(screen.getByText(words));
  // Compares the whole list of calls, so a link inside another that answered the same press twice
  // would show.
  expect(onLinkPress.mock.calls).toEqual(address ? [[address]] : []);
  expect(screen.queryAllByRole('link')).toHaveLength(address ? 1 : 0);
});

it('opens a table on a screen of its own', () => {
  const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();
  draw('|a|\n|-|\n|b|');
  fireEvent.press(screen.getByText('点击查看完整表格'));
  // The line of dashes only parts the head from the body and gives no row, so three lines make two
  // rows.
  const rows = [[expect.objectContaining({ isHead: true })], [expect.objectContaining({ isHead: false })]];
  expect(navigate).toHaveBeenCalledWith('MarkdownTableView', expect.objectContaining({ rows }));
});
