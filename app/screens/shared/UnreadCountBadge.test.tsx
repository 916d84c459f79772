/*
 * Checks the text of the unread badge: counts up to its limit, the capped form beyond it, and when
 * no badge is drawn.
 */
import { render, screen } from '@testing-library/react-native';

import { UnreadCountBadge } from './UnreadCountBadge';

it.each([
  [{ unread: 999 }, '999'],
  [{ unread: 1000 }, '+999'],
  [{ unread: 99, small: true }, '99'],
  [{ unread: 5000, small: true }, '+99'],
  [{ unread: 0, tunread: ['a', 'b'] }, '2'],
])('%j shows %s', (props, text) => {
  render(<UnreadCountBadge {...props} />);
  expect(screen.getByText(text)).toBeTruthy();
});

it('draws nothing when nothing is unread', () => {
  // A mention alone, without unread messages or threads, brings up no badge.
  render(<UnreadCountBadge unread={0} userMentions={1} tunread={[]} />);
  expect(screen.toJSON()).toBeNull();
});
