/*
 * Checks two selectors against states built by the real reducers: whose user acts while sharing,
 * and whether a login button is due.
 */
import { setLoginServices, setUser } from './actions/login';
import { addSettings } from './actions/settings';
import { shareSelectServer, shareSetUser } from './actions/share';
import { rootReducer } from './rootReducer';
import { getShowLoginButton, getUserSelector } from './selectors';

const loggedIn = rootReducer(undefined, setUser({ id: 'main' }));

test('one server’s user never acts on another', () => {
  const act = (...actions: Parameters<typeof rootReducer>[1][]) =>
    getUserSelector(actions.reduce(rootReducer, loggedIn));
  const first = [shareSelectServer({ server: 'first' }), shareSetUser({ id: 'share' })];
  expect(act().id).toBe('main');
  expect(act(...first).id).toBe('share');
  // Choosing a server resets the share slice, so neither the first server's user nor the main one
  // may show through.
  expect(act(...first, shareSelectServer({ server: 'second' }))).toEqual({});
  // A `null` user falls back to an empty one, not to the logged-in user.
  expect(act(shareSelectServer({ server: 'second' }), shareSetUser(null))).toEqual({});
  // Without an address nothing is being shared, so the main user acts again.
  expect(act(...first, shareSelectServer({})).id).toBe('main');
});

test('the login button shows when there is any way to log in', () => {
  // Both settings are off and no login service is known; each check below turns on just one way.
  const none = rootReducer(
    loggedIn,
    addSettings({ Accounts_ShowFormLogin: false, Accounts_iframe_enabled: false }),
  );
  expect(getShowLoginButton(none)).toBe(false);
  expect(getShowLoginButton(rootReducer(none, addSettings({ Accounts_ShowFormLogin: true })))).toBe(true);
  expect(getShowLoginButton(rootReducer(none, addSettings({ Accounts_iframe_enabled: true })))).toBe(true);
  const services = { hub: { name: 'hub', authType: 'oauth' } };
  expect(getShowLoginButton(rootReducer(none, setLoginServices(services)))).toBe(true);
});
