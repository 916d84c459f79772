/*
 * Draws single icons and checks what reaches the screen: the glyph and its style, nothing at all
 * for an unknown name, and hiding from screen readers.
 */
import { render, screen } from '@testing-library/react-native';

import { CustomIcon, type GlyphName } from '.';

const hidden = { includeHiddenElements: true };

it('draws the glyph of a name as text of the icon font', () => {
  render(<CustomIcon name="status-online" size={16} color="green" style={{ margin: 4 }} testID="icon" />);
  const icon = screen.getByTestId('icon', hidden);
  expect(icon).toHaveTextContent('\ue961');
  expect(icon).toHaveStyle({ fontFamily: 'custom', fontSize: 16, color: 'green', margin: 4 });
});

it('draws nothing for a name the font lacks', () => {
  // `constructor` is a property that plain objects inherit, so a lookup in one would find
  // something; the `Map` of codes holds only the font's own names.
  render(<CustomIcon name={'constructor' as GlyphName} size={16} />);
  expect(screen.toJSON()).toBeNull();
});

it('is hidden from screen readers unless labelled', () => {
  render(
    <>
      <CustomIcon name="star" size={16} testID="plain" />
      <CustomIcon name="star" size={16} accessibilityLabel="Favourite" />
    </>,
  );
  // Queries pass over hidden elements by default, so null here means hidden, not undrawn. The
  // first test passes `hidden` for that reason.
  expect(screen.queryByTestId('plain')).toBeNull();
  expect(screen.getByLabelText('Favourite')).toBeTruthy();
});

// Names the app puts together at run time, which the type of the names can't check.
it.each([
  ...['online', 'away', 'busy', 'offline', 'loading'].map((status) => `status-${status}`),
  ...['apple', 'facebook', 'github', 'gitlab', 'google', 'linkedin', 'meteor', 'twitter', 'wordpress'].map(
    (service) => `${service}-monochromatic`,
  ),
])('has a glyph for %s', (name) => {
  expect(CustomIcon.hasIcon(name)).toBe(true);
});

it('matches names exactly', () => {
  expect(CustomIcon.hasIcon('Star')).toBe(false);
  expect(CustomIcon.hasIcon('status-sleeping')).toBe(false);
});
