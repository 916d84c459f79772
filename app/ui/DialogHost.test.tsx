/*
 * Drives the alert functions and the host together: a test asks through the functions, then
 * presses or types in what `DialogHost` draws and looks at the callbacks. The waiting alerts and
 * their owner are kept outside the host, so they outlive a rendered tree. Each test therefore
 * answers or takes back all it asked for, or the next one would begin with a leftover dialog.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import i18n from '@/i18n';
import { askFirst, showConfirmationAlert, showErrorAlert } from '@/lib/alert';
import { dismissAlert, setAlertOwner, showPrompt } from '@/platform/alert';

import { DialogHost } from './DialogHost';

const press = (text: string) => fireEvent.press(screen.getByText(text));

describe('alerts', () => {
  it('are shown one at a time in the order they came, and each answer reaches its own callback', () => {
    const first = jest.fn();
    const confirm = jest.fn();
    const cancel = jest.fn();
    render(<DialogHost />);

    act(() => {
      showErrorAlert('No such room', 'Oops', first);
      showConfirmationAlert({
        message: 'Sure?',
        confirmationText: 'Leave',
        onPress: confirm,
        onCancel: cancel,
      });
    });
    expect(screen.getByText('Oops')).toBeTruthy();
    expect(screen.queryByText('Sure?')).toBeNull();

    // Answering takes the first request off the list, which lets the second one be drawn.
    press('OK');
    expect(first).toHaveBeenCalledTimes(1);
    expect(screen.getByText(i18n.t('Are_you_sure_question_mark'))).toBeTruthy();

    press('Leave');
    expect(confirm).toHaveBeenCalledTimes(1);
    expect(cancel).not.toHaveBeenCalled();
    expect(screen.queryByTestId('dialog')).toBeNull();
  });

  it('asks the same question once, and cancels the earlier of two', () => {
    const answers: string[] = [];
    const ask = (name: string) =>
      showConfirmationAlert({
        message: 'Log out?',
        confirmationText: 'Yes',
        onPress: () => answers.push(`${name} yes`),
        onCancel: () => answers.push(`${name} no`),
      });
    render(<DialogHost />);
    act(() => ask('first'));
    act(() => ask('second'));
    press('Yes');
    // The repeated question takes the place of the earlier one, whose `onCancel` runs at once,
    // before any button is pressed. One press then leaves no dialog, so the two were not queued.
    expect(answers).toEqual(['first no', 'second yes']);
    expect(screen.queryByTestId('dialog')).toBeNull();
  });

  it('names the dismiss button only when the caller leaves it out', () => {
    render(<DialogHost />);
    const ask = (dismissText?: string) =>
      act(() => showConfirmationAlert({ dismissText, confirmationText: 'Yes', onPress: jest.fn() }));

    ask();
    press(i18n.t('Cancel'));
    ask('');
    expect(screen.queryByText(i18n.t('Cancel'))).toBeNull();
    press('Yes');
  });

  it('calls back once however often a button is pressed', () => {
    const onPress = jest.fn();
    render(<DialogHost />);
    act(() => showErrorAlert('No', undefined, onPress));
    const button = screen.getByText('OK');

    // Both presses share one `act`, so the button is still there for the second. The `isAnswered`
    // ref in `Alert` is what turns that one away.
    act(() => {
      fireEvent.press(button);
      fireEvent.press(button);
    });
    expect(onPress).toHaveBeenCalledTimes(1);
  });

  it('gives the typed text to the button, and on submit to the confirming one', () => {
    const cancel = jest.fn();
    const confirm = jest.fn();
    const ask = () =>
      act(() => {
        showPrompt({
          title: 'Certificate',
          secure: true,
          buttons: [
            { text: 'No', style: 'cancel', onPress: cancel },
            { text: 'Send', onPress: confirm },
          ],
        });
      });
    render(<DialogHost />);

    ask();
    fireEvent.changeText(screen.getByTestId('dialog-input'), 'secret');
    // Submitting picks the last button that isn't a cancelling one, here Send, and hands it the
    // text.
    fireEvent(screen.getByTestId('dialog-input'), 'submitEditing');
    expect(confirm).toHaveBeenCalledWith('secret');

    ask();
    // The second prompt has an id of its own and so mounts a new `Alert`; the text typed into the
    // first is not carried over.
    expect(screen.getByTestId('dialog-input').props.value).toBe('');
    press('No');
    expect(cancel).toHaveBeenCalledTimes(1);
  });

  it('goes with its owner, and then counts as cancelled; those of the app stay', async () => {
    render(<DialogHost />);
    act(() => showErrorAlert('The app is old'));
    // The error came before there was an owner, so it belongs to the app. The two questions below
    // get this object as theirs and wait behind the error, never drawn.
    setAlertOwner({});
    let answers: Promise<boolean[]>;
    act(() => {
      answers = Promise.all(
        ['Log out?', 'Leave?'].map((title) => askFirst({ title, confirmationText: 'Yes' })),
      );
    });
    // Another object is another owner, even if it looks the same. Both promises must settle with
    // false, or their callers would wait for ever.
    act(() => setAlertOwner({}));
    await expect(answers!).resolves.toEqual([false, false]);
    press('OK');
    expect(screen.queryByTestId('dialog')).toBeNull();
    // The owner would otherwise stay set for the tests that follow.
    setAlertOwner(undefined);
  });

  it('disappears without an answer when its caller takes it back', () => {
    render(<DialogHost />);
    let id = 0;
    act(() => {
      id = showPrompt({ title: 'Code' });
    });
    expect(screen.getByText('OK')).toBeTruthy();
    act(() => dismissAlert(id));
    expect(screen.queryByText('Code')).toBeNull();
  });
});
