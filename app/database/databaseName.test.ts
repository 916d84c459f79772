/*
 * Turns near-identical addresses into file names and checks that none coincide.
 */
import { databaseName, SERVERS_DATABASE } from './databaseName';

it('gives each address a file of its own that stays in its folder', () => {
  const addresses = [
    '',
    'default',
    'https://h',
    'http://h',
    'https://H',
    'https://h/',
    'https://h/a',
    'https://h.a',
  ];
  // The colon in `h:3000` becomes `_003a`; an underscore is itself escaped, as `_005f`, so the
  // last address can't end up the same.
  addresses.push('https://h:3000', 'https://h/../../a', 'https://h/团队?a#b', 'https://h_003a3000');
  const names = [SERVERS_DATABASE, ...addresses.map(databaseName)];
  expect(new Set(names).size).toBe(names.length);
  for (const name of names) expect(name).toMatch(/^[a-z][a-z0-9._-]*\.db$/);
});
