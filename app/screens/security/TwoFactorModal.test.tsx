/*
 * Plays both sides of a question: twoFactor asks as a call would, and the rendered modal is
 * answered as by the user. The answer is a promise that resolves with code and method or rejects
 * with Cancelled. Questions wait for each other beyond the end of a test, so each test has to see
 * its own ended.
 */
import { createHash } from 'node:crypto';
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { twoFactor } from '@/client/twoFactor';
import i18n from '@/i18n';
import { Cancelled } from '@/lib/cancelled';
import { BASE_API_URL } from '@/platform/buildSettings';

import { leaveContext, setContext } from '@/sync/context';
import { TwoFactorModal } from './TwoFactorModal';

const INPUT = 'two-factor-input';
/**
 * The promise comes back inside an object. Returned bare from an async function, it would be
 * awaited too, and ask would not end before the question was answered.
 */
const ask = async (method: string | undefined, invalid = false) => {
  const answer = twoFactor({ server: BASE_API_URL, ended: new AbortController().signal, method, invalid });
  // Keeps a question that is called off early from counting as an unhandled rejection. The promise
  // still rejects for whoever awaits it later.
  answer.catch(() => {});
  // Lets the pending promise steps run, so that the prompt is drawn when ask returns.
  await act(async () => {});
  return { answer };
};
const send = () => act(async () => void fireEvent.press(screen.getByTestId('two-factor-send')));

test('two calls get an answer each, and every question opens with an empty field', async () => {
  render(<TwoFactorModal />);
  const first = await ask('totp');
  const second = await ask('email', true);

  // Just the second question is marked invalid. No remark yet means that the first is still the
  // one on screen.
  expect(screen.queryByText(i18n.t('Code_or_password_invalid'))).toBeNull();
  fireEvent.changeText(screen.getByTestId(INPUT), '111111');
  await send();
  expect(screen.getByText(i18n.t('Code_or_password_invalid'))).toBeTruthy();
  expect(screen.getByTestId(INPUT)).toHaveProp('value', '');
  fireEvent.changeText(screen.getByTestId(INPUT), '222222');
  await send();

  await expect(first.answer).resolves.toEqual({ twoFactorCode: '111111', twoFactorMethod: 'totp' });
  await expect(second.answer).resolves.toEqual({ twoFactorCode: '222222', twoFactorMethod: 'email' });
  expect(screen.queryByTestId(INPUT)).toBeNull();
});

test('a password leaves the prompt as its digest only', async () => {
  render(<TwoFactorModal />);
  const { answer } = await ask('password');
  fireEvent.changeText(screen.getByTestId(INPUT), '密码 Geheim');
  await send();
  // Node works out what is expected: SHA-256 over the UTF-8 bytes, in lower-case hex. The Chinese
  // characters would give away another encoding.
  const twoFactorCode = createHash('sha256').update('密码 Geheim').digest('hex');
  await expect(answer).resolves.toEqual({ twoFactorCode, twoFactorMethod: 'password' });
});

test('the questions of a server end with it, and hold up none of the next', async () => {
  render(<TwoFactorModal />);
  const end = new AbortController();
  // Leaving the context has to call stopAsking, which here aborts the signal that both questions
  // share.
  setContext({ client: { stopAsking: () => end.abort() } } as never);
  const left = { server: 'https://other.example', method: 'password', invalid: false, ended: end.signal };
  // Both are meant to reject. Unlike all, allSettled waits for the second one too and keeps the
  // outcome of each.
  const answers = Promise.allSettled([twoFactor(left), twoFactor(left)]);
  await act(async () => {});
  expect(screen.getByText('other.example')).toBeTruthy();

  await act(async () => void leaveContext());
  expect(screen.queryByTestId(INPUT)).toBeNull();
  expect((await answers).map((each) => each.status)).toEqual(['rejected', 'rejected']);
  // Its signal has ended before it asks, so it is rejected without anyone answering.
  await expect(twoFactor(left)).rejects.toBeInstanceOf(Cancelled);
  await ask('totp');
  expect(screen.getByTestId(INPUT)).toBeTruthy();
  expect(screen.queryByTestId('two-factor-server')).toBeNull();
  // Ends the open question, which would otherwise hold up the next test.
  fireEvent.press(screen.getByText(i18n.t('Cancel')));
});

test('a question that goes with the screens holds up none of the next', async () => {
  render(<TwoFactorModal />);
  const left = await ask('totp');
  screen.unmount();
  await expect(left.answer).rejects.toBeInstanceOf(Cancelled);

  render(<TwoFactorModal />);
  const { answer } = await ask('email');
  fireEvent.changeText(screen.getByTestId(INPUT), '333333');
  await send();
  await expect(answer).resolves.toEqual({ twoFactorCode: '333333', twoFactorMethod: 'email' });
});

test('giving up calls the question off', async () => {
  render(<TwoFactorModal />);
  const { answer } = await ask(undefined);
  fireEvent.press(screen.getByText(i18n.t('Cancel')));
  await expect(answer).rejects.toBeInstanceOf(Cancelled);
  expect(screen.queryByTestId(INPUT)).toBeNull();
});
