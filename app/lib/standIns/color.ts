import { processColor } from 'react-native';

/** What the navigators ask of a colour: how much shines through it, and to be given with another share of that. */
export default function readColor(color: string) {
  const number = Number(processColor(color) ?? 0);
  const [opacity = 0, ...channels] = [24, 16, 8, 0].map((place) => (number >>> place) & 255);
  return {
    alpha: (wanted?: number) =>
      wanted === undefined ? opacity / 255 : `rgba(${channels.join(', ')}, ${wanted})`,
  };
}
