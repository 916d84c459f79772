/*
 * Tries whole texts as web addresses, then checks that hopeless long ones fail quickly.
 */
import { isValidURL } from './isValidURL';

// The pattern is anchored at both ends, so a leading word or a trailing line break is enough to
// refuse an otherwise good address.
it.each([
  ['chat.example.com', true],
  ['HTTPS://Example.COM:8080/a-b/%20~+?x=1;y=2&z#top_1', true],
  ['http://10.0.0.1/files/', true],
  ['my--host.example.com', true],
  ['localhost', false],
  ['http://example.c0m', false],
  ['-a.example.com', false],
  ['a-.example.com', false],
  ['ftp://example.com', false],
  ['javascript:alert(1)//example.com', false],
  ['https://example.com/图.png', false],
  ['see https://example.com', false],
  ['https://example.com\n', false],
])('%j is an address: %s', (text, valid) => {
  expect(isValidURL(text)).toBe(valid);
});

it('refuses a long text at once', () => {
  const started = performance.now();
  expect(isValidURL(`${'a'.repeat(20_000)}!`)).toBe(false);
  // Many short labels before a wrong last character would expose a pattern that can split the same
  // text in many ways.
  expect(isValidURL(`${'a-a.'.repeat(5000)}!`)).toBe(false);
  expect(performance.now() - started).toBeLessThan(500);
});
