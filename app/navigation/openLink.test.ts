/*
 * Sets the stored browser and watches which address openLink hands to the platform. The store and
 * both ways of opening are replaced by spies, so nothing is really opened.
 */
import { PreferenceStore } from '@/lib/preferenceStore';
import { links } from '@/platform/links';

import { themes } from '@/theme';
import { openLink } from './openLink';

const URL = 'https://halvora.example/a?b=c';
const stored = jest.spyOn(PreferenceStore, 'getStringAsync');
const open = jest.spyOn(links, 'open');
const openInApp = jest.spyOn(links, 'openInApp').mockResolvedValue();

// Clearing forgets the calls but not the answers: openInApp goes on resolving, and open is given
// its answer anew.
beforeEach(() => {
  jest.clearAllMocks();
  open.mockResolvedValue();
});

// Plain http becomes googlechrome, https googlechromes.
it.each([
  [null, URL, URL],
  ['googlechrome:', URL, 'googlechromes://halvora.example/a?b=c'],
  ['googlechrome:', 'http://halvora.example', 'googlechrome://halvora.example'],
  ['firefox:', URL, `firefox://open-url?url=${URL}`],
  ['brave:', URL, `brave://open-url?url=${URL}`],
  ['googlechrome:', 'mailto:a@b.example', 'mailto:a@b.example'],
])('with %s chosen opens %s as %s', async (browser, url, expected) => {
  stored.mockResolvedValue(browser);
  await openLink(url);
  // Exactly one call: a fallback would show as a second.
  expect(open.mock.calls).toEqual([[expected]]);
});

it('opens pages inside the app in the colours of the theme', async () => {
  stored.mockResolvedValue('inApp');
  await openLink(URL, 'black');
  const { headerBackground: toolbar, headerTintColor: controls } = themes.black;
  expect(openInApp).toHaveBeenCalledWith(URL, { toolbar, controls });
});

it('falls back to the plain address when the chosen browser is gone, and never fails', async () => {
  stored.mockResolvedValue('firefox:');
  open.mockRejectedValue(new Error('nothing opens it'));
  await openLink(URL);
  // This second call rejects too, and the test gets here only because openLink swallows that.
  expect(open).toHaveBeenLastCalledWith(URL);
});
