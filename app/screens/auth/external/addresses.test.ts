/*
 * Compares whole login addresses, character by character, for a built-in provider, a custom one
 * and an unknown one, and decodes the state to see what it carries.
 */
import { getOAuthState, oauthAddress } from './addresses';

const server = 'https://chat.example.com';
/**
 * GitHub's return path is encoded as a whole, so the "&", "=" and "?" inside it are expected in
 * escaped form.
 */
const callback = encodeURIComponent(`&redirect_uri=${server}/_oauth/github?close`);

// The last name, "constructor", is one that plain objects inherit; it must not be taken for a
// provider.
test.each([
  [
    { name: 'gitlab', authType: 'oauth', clientId: 'id' },
    `https://git.example.com/oauth/authorize?client_id=id&redirect_uri=${server}/_oauth/gitlab?close` +
      '&scope=read_user&state=STATE&response_type=code',
  ],
  [
    { name: 'github', authType: 'oauth', clientId: 'id' },
    'https://github.com/login?client_id=id&return_to=%2Flogin%2Foauth%2Fauthorize%3Fclient_id%3Did' +
      `${callback}%26scope%3Duser%3Aemail%26state%3DSTATE`,
  ],
  [
    {
      name: 'Company',
      authType: 'oauth_custom',
      service: 'company',
      clientId: 'id',
      serverURL: 'https://id.example.com',
      authorizePath: 'https://id.example.com/authorize',
      scope: 'openid',
    },
    `https://id.example.com/authorize?client_id=id&redirect_uri=${server}/_oauth/company` +
      '&response_type=code&state=STATE&scope=openid',
  ],
  [{ name: 'constructor', authType: 'oauth' }, undefined],
])('the login page of $name', (service, expected) => {
  // The spaces and slashes around the address must be gone from the result.
  const settings = { API_Gitlab_URL: ' https://git.example.com// ' };
  expect(oauthAddress({ service, settings, server, state: 'STATE' })).toBe(expected);
});

test('the state is compact, safe in an address, and says where to go back to', () => {
  // The question marks force a character that needs replacing: "n??" is "bj8/" in plain Base64 and
  // has to come out as "bj8_".
  const state = getOAuthState('token???', { loginStyle: 'redirect', redirectUrl: 'zentrel://auth' });
  expect(state).toMatch(/^[\w-]+$/);
  expect(Buffer.from(state, 'base64url').toString()).toBe(
    '{"loginStyle":"redirect","credentialToken":"token???","isCordova":true,"redirectUrl":"zentrel://auth"}',
  );
});
