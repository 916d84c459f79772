/*
 * Checks that a row that throws while it is drawn is left out alone, and comes back once it is
 * given new content.
 */
import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { RowBoundary } from './RowBoundary';

function Words({ text }: { text?: string }) {
  // Without a text the trim throws, which is how the second row is made to fail.
  return <Text>{text!.trim()}</Text>;
}

const rows = (second?: string) => (
  <>
    <RowBoundary>
      <Words text="第一行" />
    </RowBoundary>
    <RowBoundary>
      <Words text={second} />
    </RowBoundary>
  </>
);

it('leaves out the one row that can’t be drawn, until it can', () => {
  // React tells of it too.
  const complaint = jest.spyOn(console, 'error').mockImplementation(() => {});
  render(rows());
  expect(complaint).toHaveBeenCalled();
  expect(screen.getByText('第一行')).toBeTruthy();
  // New child elements are what makes the boundary try again.
  screen.rerender(rows('第二行'));
  expect(screen.getByText('第二行')).toBeTruthy();
});
