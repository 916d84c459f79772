/*
 * Checks a list row through what a user sees and presses: its texts, its handler, its height and
 * its name for screen readers. Expected words come from `i18n.t` where they are translated, so
 * those checks do not depend on the language.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import i18n from '@/i18n';
import { DimensionsContext } from '@/theme/dimensions';

import { Switch } from '../Switch';
import { ListItem } from './ListItem';

it('shows the text of its key and hands back the key itself', () => {
  const onPress = jest.fn();
  render(<ListItem title="Language" onPress={onPress} />);
  fireEvent.press(screen.getByText(i18n.t('Language')));
  expect(onPress).toHaveBeenCalledWith('Language');
});

// The title has no translation and falls back to itself; the subtitle is a key, and only the flag
// keeps it as written.
it('leaves a text alone that is no key, and one that must not be translated', () => {
  render(<ListItem title="Xiaoyu" subtitle="Language" translateSubtitle={false} />);
  expect(screen.getByText('Xiaoyu')).toBeTruthy();
  expect(screen.getByText('Language')).toBeTruthy();
});

it('ignores presses while disabled', () => {
  const onPress = jest.fn();
  render(<ListItem title="Language" onPress={onPress} disabled testID="row" />);
  fireEvent.press(screen.getByTestId('row'));
  expect(onPress).not.toHaveBeenCalled();
});

it('grows with the text size of the user', () => {
  const window = { width: 390, height: 844, scale: 2, fontScale: 1.5 };
  render(
    <DimensionsContext.Provider value={window}>
      <ListItem title="Language" testID="row" />
    </DimensionsContext.Provider>,
  );
  // A base height of 46 times the font scale of 1.5.
  expect(screen.getByTestId('row')).toHaveStyle({ minHeight: 69 });
});

it('leaves its title to the control that is named by it', () => {
  render(<ListItem title="Language" control={() => <Switch accessibilityLabel={i18n.t('Language')} />} />);
  expect(screen.getByRole('switch', { name: i18n.t('Language') })).toBeTruthy();
  // The title is still drawn but hidden from screen readers, so a query that skips hidden elements
  // must not find it.
  expect(screen.queryByText(i18n.t('Language'), { includeHiddenElements: false })).toBeNull();
});
