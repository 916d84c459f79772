/*
 * Draws a sound sign from a filled quarter circle and two arcs around it. At rest all three are
 * there. While a clip plays, `Running` takes their place and shows one, two, then three of them in
 * a circle. It is mounted only for that time, so its timer ends with it and each start begins with
 * a single wave.
 */
import { useEffect, useState } from 'react';
import { type ColorValue, StyleSheet, View } from 'react-native';

import { layoutDirection } from '@/platform/layoutDirection';

const FRAMES = 3;
const FRAME_TIME = 300;

type Props = {
  isPlaying: boolean;
  color: ColorValue;
  /** Sounds toward the start of the line. */ isMirrored: boolean;
};

/** Sound waves that run outward while a clip plays. */
export function SoundIcon({ isPlaying, color, isMirrored }: Props) {
  // Mirrored if just one of the two holds: an own message is turned in a left-to-right layout, but
  // not in a right-to-left one, where both cancel out.
  return (
    <View style={[styles.icon, isMirrored !== layoutDirection.isRTL() && styles.mirrored]}>
      {isPlaying ? <Running color={color} /> : <Waves count={FRAMES} color={color} />}
    </View>
  );
}

function Running({ color }: Pick<Props, 'color'>) {
  const [frame, setFrame] = useState(1);
  useEffect(() => {
    // Goes 1, 2, 3, 1 and never reaches 0.
    const timer = setInterval(() => setFrame((last) => (last % FRAMES) + 1), FRAME_TIME);
    return () => clearInterval(timer);
  }, []);
  return <Waves count={frame} color={color} />;
}

const Waves = ({ count, color }: { count: number; color: ColorValue }) => (
  <>
    <View style={[styles.wave, styles.source, { backgroundColor: color }]} />
    {count > 1 && <View style={[styles.wave, styles.near, { borderColor: color }]} />}
    {count > 2 && <View style={[styles.wave, styles.far, { borderColor: color }]} />}
  </>
);

/** A quarter of a circle around the middle of the icon's edge, turned to face along the line. */
const quarter = (radius: number) => ({
  width: radius,
  height: radius,
  borderTopRightRadius: radius,
  top: 9 - radius,
  transform: [{ rotate: '45deg' as const }],
  transformOrigin: '0% 100%',
});

/**
 * The icon's direction is fixed, so only `mirrored` turns it. Each quarter has its lower left
 * corner at half the height: with radius 13 it spans from -4 to 9. Turned about that corner, it
 * reaches 13 to the right, the icon's width.
 */
const styles = StyleSheet.create({
  icon: { width: 13, height: 18, direction: 'ltr' },
  mirrored: { transform: [{ scaleX: -1 }] },
  wave: { position: 'absolute', left: 0, borderColor: 'transparent' },
  source: quarter(4),
  near: { ...quarter(8.5), borderTopWidth: 1.8, borderRightWidth: 1.8 },
  far: { ...quarter(13), borderTopWidth: 1.8, borderRightWidth: 1.8 },
});
