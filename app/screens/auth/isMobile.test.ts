import { isMobile } from './isMobile';

const PREFIXES = [
  ...[130, 131, 132, 133, 134, 135, 136, 137, 138, 139, 140, 141, 144, 145, 146, 147, 148, 149],
  ...[150, 151, 152, 153, 155, 156, 157, 158, 159, 162, 165, 166, 167],
  ...[170, 171, 172, 173, 174, 175, 176, 177, 178, 180, 181, 182, 183, 184, 185, 186, 187, 188, 189],
  ...[190, 191, 192, 193, 195, 196, 197, 198, 199],
];

test('only the prefixes in use make a mobile number', () => {
  const accepted = Array.from({ length: 1000 }, (_, prefix) => prefix).filter((prefix) =>
    isMobile(`${String(prefix).padStart(3, '0')}12345678`),
  );
  expect(accepted).toEqual(PREFIXES);
});

test.each([
  ' 13800138000',
  '13800138000 ',
  '13800138000\n',
  '+8613800138000',
  '1380013800',
  '138001380000',
  '１３800138000',
])('"%s" is no mobile number', (text) => {
  expect(isMobile(text)).toBe(false);
});
