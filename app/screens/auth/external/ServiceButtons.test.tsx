/*
 * Renders the real buttons with the app's store and counts their Chinese labels, to check when the
 * list folds and what the toggle does. Folded rows are still rendered; the text queries pass over
 * them because they are marked aria-hidden.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { store } from '@/store';

import { ServiceButtons } from './ServiceButtons';

/**
 * Five names are two more than fit when folded, which leaves something for the toggle to reveal.
 */
const names = ['github', 'meteor-developer', 'wordpress', 'gitlab', 'google'];
const services = names.map((name) => ({ name, authType: 'oauth' }));

const draw = (count: number, separator: boolean) =>
  render(
    <Provider store={store}>
      <ServiceButtons services={services.slice(0, count)} separator={separator} />
    </Provider>,
  );

test.each([
  { count: 3, separator: true, shown: 3, toggle: false, divider: true },
  { count: 5, separator: true, shown: 3, toggle: true, divider: true },
  { count: 5, separator: false, shown: 5, toggle: false, divider: false },
])('$count services with separator $separator', ({ count, separator, shown, toggle, divider }) => {
  draw(count, separator);
  expect(screen.getAllByText(/^继续采用/)).toHaveLength(shown);
  expect(!!screen.queryByText('更多选项')).toBe(toggle);
  expect(!!screen.queryByText('或')).toBe(divider);
});

// The second press matters as much as the first: it proves that the rows are hidden again.
test('more options unfold and fold up again', () => {
  draw(5, true);
  fireEvent.press(screen.getByText('更多选项'));
  expect(screen.getAllByText(/^继续采用/)).toHaveLength(5);
  expect(screen.getByText('继续采用 Meteor')).toBeTruthy();
  fireEvent.press(screen.getByText('较少选项'));
  expect(screen.getAllByText(/^继续采用/)).toHaveLength(3);
});
