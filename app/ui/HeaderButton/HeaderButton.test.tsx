/*
 * Checks what the header buttons show and which handler a press reaches. The items are rendered
 * for real, with mocks only for handlers and navigation.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { device } from '@/platform/device';

import * as HeaderButton from '.';

const createIcon = () => <Text>icon</Text>;

// With a glyph and no custom icon, the title is only the label for screen readers, so no text is
// expected.
it.each([
  { props: { iconName: 'close', title: 'Close' }, texts: [] },
  { props: { iconName: 'close', title: 'Close', createIcon }, texts: ['Close', 'icon'] },
  { props: { title: 'Close' }, texts: ['Close'] },
] as const)('an item with $props shows $texts', ({ props, texts }) => {
  render(<HeaderButton.Item onPress={jest.fn()} {...props} />);
  // The filter keeps its own order, so `texts` must list 'Close' before 'icon'.
  expect(['Close', 'icon'].filter((text) => screen.queryByText(text))).toEqual(texts);
});

it.each([
  { Button: HeaderButton.Drawer, own: 'toggleDrawer' },
  { Button: HeaderButton.CloseModal, own: 'pop' },
] as const)('a caller can replace $own', ({ Button, own }) => {
  const navigation = { toggleDrawer: jest.fn(), pop: jest.fn() };
  const onPress = jest.fn();
  render(
    <>
      <Button navigation={navigation} testID="plain" />
      <Button navigation={navigation} onPress={onPress} testID="replaced" />
    </>,
  );
  // Both buttons share one `navigation`, so the replaced one must be pressed and checked before
  // the plain one calls the mock.
  fireEvent.press(screen.getByTestId('replaced'));
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(navigation[own]).not.toHaveBeenCalled();
  fireEvent.press(screen.getByTestId('plain'));
  expect(navigation[own]).toHaveBeenCalledTimes(1);
});

it.each([
  { isIOS: true, words: 1 },
  { isIOS: false, words: 0 },
])('cancelling is a word on iOS only: $isIOS', ({ isIOS, words }) => {
  // Must come before the render, which is when the button reads the platform.
  jest.replaceProperty(device, 'isIOS', isIOS);
  const onPress = jest.fn();
  render(<HeaderButton.CancelModal onPress={onPress} testID="cancel" />);
  expect(screen.queryAllByText('取消')).toHaveLength(words);
  fireEvent.press(screen.getByTestId('cancel'));
  expect(onPress).toHaveBeenCalledTimes(1);
});
