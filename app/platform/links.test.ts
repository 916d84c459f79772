/*
 * Runs `links` with a spy in place of `Linking.openURL`, to see which addresses are handed on, in
 * what form, and which are rejected before the system gets them.
 */
import { Linking } from 'react-native';

import { links } from './links';

const openURL = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
// The spy lives as long as the file; calls left from an earlier case would break
// `not.toHaveBeenCalled`.
beforeEach(() => openURL.mockClear());

it.each([
  ['https://halvora.example/a b?c=d#e', undefined],
  [' HTTP://halvora.example\n', 'HTTP://halvora.example'],
  ['mailto:a@b.example', undefined],
  ['tel:+86123', undefined],
  ['firefox://open-url?url=https://halvora.example', undefined],
])('opens %j', async (url, handedOn = url) => {
  await links.open(url);
  expect(openURL).toHaveBeenCalledWith(handedOn);
});

it.each([
  'javascript:alert(1)',
  ' \u0001javascript:alert(1)',
  'java\nscript:alert(1)',
  'JavaScript://https://halvora.example',
  'data:text/html,x',
  'file:///etc/passwd',
  'intent://x#Intent;end',
  'ht\ttps://halvora.example',
  'halvora.example',
  '',
])('refuses %j', async (url) => {
  await expect(links.open(url)).rejects.toThrow('Refused');
  expect(await links.canOpen(url)).toBe(false);
  expect(openURL).not.toHaveBeenCalled();
});
