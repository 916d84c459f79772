/*
 * Runs the picker screen against a mocked navigation, first for choosing and then for searching.
 * One helper opens the screen and hands back the mocks. The search tests run on fake timers, so
 * the quiet time of 300 ms passes only when a test moves the clock; they check which texts reach
 * the search and which answers reach the list.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import i18n from '@/i18n';

import { type PickerOption, type PickerParams, PickerView } from '.';

const option = (value: PickerOption['value'], label = `option ${value}`) => ({ value, label });

function open(params?: PickerParams) {
  const navigation = { goBack: jest.fn(), setOptions: jest.fn() };
  render(<PickerView navigation={navigation} route={{ params }} />);
  return navigation;
}

describe('choosing', () => {
  // Left undefined, goBack takes its default of true, so one press leaves the screen once.
  it.each([
    { goBack: undefined, leaves: 1 },
    { goBack: false, leaves: 0 },
  ])('with goBack $goBack', ({ goBack, leaves }) => {
    const onChangeValue = jest.fn();
    const navigation = open({ data: [option('a'), option('b')], onChangeValue, goBack });
    fireEvent.press(screen.getByText('option b'));
    expect(onChangeValue).toHaveBeenCalledWith('b');
    expect(navigation.goBack).toHaveBeenCalledTimes(leaves);
  });

  it('fills the number into the text of a key', () => {
    open({ data: [{ label: 'Seconds', second: 5, value: 5 }] });
    expect(screen.getByText(i18n.t('Seconds', { second: 5 }))).toBeTruthy();
  });

  it('opened with nothing says that there is nothing', () => {
    open();
    expect(screen.getByText(i18n.t('No_results_found'))).toBeTruthy();
  });
});

describe('searching', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  const type = (text: string) => fireEvent.changeText(screen.getByPlaceholderText(/Halvora/), text);
  // The async form lets promises settle between timers, and act applies the state they set before
  // the test looks.
  const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

  it('asks for the first letter at once and for the last text after quiet', async () => {
    const onChangeText = jest.fn(async (text: string) => [option(text)]);
    open({ onChangeText });
    type('a');
    await wait(200);
    type('an');
    await wait(200);
    type('ann');
    // The clock stands at 400 ms, but each text came within 300 ms of the one before, so the quiet
    // time began anew and only the leading "a" was searched.
    expect(onChangeText.mock.calls).toEqual([['a']]);

    await wait(300);
    expect(onChangeText.mock.calls).toEqual([['a'], ['ann']]);
    expect(screen.getByText('option ann')).toBeTruthy();

    // After the quiet this opens a new burst and is searched at once. The trailing call brings the
    // same text, which the hook skips: one entry, not two.
    type('anna');
    await wait(1000);
    expect(onChangeText.mock.calls).toEqual([['a'], ['ann'], ['anna']]);
  });

  it('drops the answer to an older text', async () => {
    // "a" is asked at 0 ms and answers at 900; "ab" is asked after the quiet at 300 and answers at
    // 400. So "ab" is there at 500, and the answer at 900 must not replace it.
    const delays: Record<string, number> = { a: 900, ab: 100 };
    open({
      onChangeText: (text) =>
        new Promise((resolve) => setTimeout(() => resolve([option(text)]), delays[text])),
    });
    type('a');
    type('ab');
    await wait(500);
    expect(screen.getByText('option ab')).toBeTruthy();
    await wait(1000);
    expect(screen.getByText('option ab')).toBeTruthy();
  });

  it('keeps the options when a search fails', async () => {
    open({ data: [option('kept')], onChangeText: () => Promise.reject(new Error('offline')) });
    type('a');
    await wait(1000);
    expect(screen.getByText('option kept')).toBeTruthy();
  });
});
