import { setLoginServices, setUser } from './actions/login';
import { addSettings } from './actions/settings';
import { shareSetUser } from './actions/share';
import { rootReducer } from './rootReducer';
import { getShowLoginButton, getUserSelector } from './selectors';

const loggedIn = rootReducer(undefined, setUser({ id: 'main' }));

test.each([
  ['no share user', {}, 'main'],
  ['a server without login', null, 'main'],
  ['a share user', { id: 'share' }, 'share'],
])('with %s the user is the right one', (_, shareUser, id) => {
  expect(getUserSelector(rootReducer(loggedIn, shareSetUser(shareUser))).id).toBe(id);
});

test('the login button shows when there is any way to log in', () => {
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
