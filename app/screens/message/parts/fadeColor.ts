import { processColor } from 'react-native';

/** The colour with less opacity, or nothing for a text that is no colour. */
export function fadeColor(color: string, amount: number): string | undefined {
  const value = processColor(color);
  if (typeof value !== 'number') return undefined;
  const part = (shift: number) => (value >>> shift) & 0xff;
  const opacity = Math.max(0, part(24) / 255 - amount);
  return `rgba(${part(16)},${part(8)},${part(0)},${opacity.toFixed(2)})`;
}
