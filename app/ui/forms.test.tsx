/*
 * Renders the form controls by themselves and checks what a user would notice: colours, the alert,
 * the hidden password, presses and dimming. Tables of cases drive the field's errors and the
 * button's states, and one test walks the password's eye through a full round.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';

import { themes } from '@/theme';

import { Button } from './Button';
import { FormTextInput } from './FormTextInput';

describe('FormTextInput', () => {
  // The two parts of an error act apart: `error` colours label and text, `reason` brings the
  // message. An empty reason counts as none, so the first case is marked but silent.
  it.each([
    { error: { error: 'taken', reason: '' }, marked: true, message: false },
    { error: { reason: 'Too short' }, marked: false, message: true },
    { error: { error: 'taken', reason: 'Taken' }, marked: true, message: true },
    { error: {}, marked: false, message: false },
  ])('shows $error', ({ error, marked, message }) => {
    render(<FormTextInput label="Name" testID="name" error={error} />);
    const { dangerColor, titleText } = themes.light;
    const color = marked ? dangerColor : titleText;
    expect(screen.getByText('Name')).toHaveStyle({ color });
    expect(screen.getByTestId('name')).toHaveStyle({ color });
    expect(screen.queryAllByRole('alert')).toHaveLength(message ? 1 : 0);
  });

  it('shows and hides the password', () => {
    render(<FormTextInput secureTextEntry testID="password" />);
    // Asked anew after each press, since a redraw brings new props.
    const isHidden = () => screen.getByTestId('password').props.secureTextEntry;
    const eye = screen.getByTestId('password-icon-right');

    expect(isHidden()).toBe(true);
    fireEvent.press(eye);
    expect(isHidden()).toBe(false);
    fireEvent.press(eye);
    expect(isHidden()).toBe(true);
  });
});

describe('Button', () => {
  // Both states swallow the press, but only disabled dims the button.
  it.each([
    { state: {}, presses: 1, opacity: undefined },
    { state: { disabled: true }, presses: 0, opacity: 0.5 },
    { state: { loading: true }, presses: 0, opacity: undefined },
  ])('$state takes $presses press', ({ state, presses, opacity }) => {
    const onPress = jest.fn();
    render(<Button title="Save" onPress={onPress} testID="save" {...state} />);
    const button = screen.getByTestId('save');
    fireEvent.press(button);
    expect(onPress).toHaveBeenCalledTimes(presses);
    expect(StyleSheet.flatten(button.props.style).opacity).toBe(opacity);
  });
});
