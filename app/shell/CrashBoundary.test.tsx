/*
 * Lets a child throw while it is drawn, and checks that the boundary reports the crash and offers
 * a button that restarts the app.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { system } from '@/platform/system';

import { CrashBoundary } from './CrashBoundary';

function Broken(): never {
  throw new Error('cannot draw');
}

test('a crash while drawing ends on a screen that restarts the app', async () => {
  // React also writes a caught error to the console, which would clutter the test's output.
  jest.spyOn(console, 'error').mockImplementation(() => {});
  const restart = jest.spyOn(system, 'restartApp').mockImplementation(() => {});
  const onCrash = jest.fn();
  await render(
    <CrashBoundary onCrash={onCrash}>
      <Broken />
    </CrashBoundary>,
  );
  expect(onCrash).toHaveBeenCalled();
  fireEvent.press(screen.getByText('重新启动'));
  expect(restart).toHaveBeenCalled();
});
