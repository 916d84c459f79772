/*
 * Draws progress as a pie from plain views. Two clipping halves share the disc, and each holds a
 * coloured half disc that rotates about the disc's centre into view. The right half covers
 * progress up to 0.5, the left half the rest.
 */
import { StyleSheet, View } from 'react-native';

type Props = { /** From 0 to 1. */ part: number; size: number; color: string };

/** A disc that fills clockwise: each half turns out from behind the other's edge. */
export function ProgressPie({ part, size, color }: Props) {
  // At filled 0 the coloured half is turned by -180 degrees and lies outside the clip; at 1 it
  // stands at 0 and fills it. The box that turns is as wide as the whole disc and shifted by half
  // of it, which puts its pivot at the disc's centre.
  const half = (side: 'left' | 'right', filled: number) => (
    <View style={[styles.half, { [side]: 0, width: size / 2, height: size }]}>
      <View
        style={{
          position: 'absolute',
          [side === 'right' ? 'left' : 'right']: -size / 2,
          width: size,
          height: size,
          transform: [{ rotate: `${filled * 180 - 180}deg` }],
        }}
      >
        <View
          style={[
            styles.half,
            {
              [side]: 0,
              width: size / 2,
              height: size,
              backgroundColor: color,
              [side === 'right' ? 'borderTopRightRadius' : 'borderTopLeftRadius']: size / 2,
              [side === 'right' ? 'borderBottomRightRadius' : 'borderBottomLeftRadius']: size / 2,
            },
          ]}
        />
      </View>
    </View>
  );
  // For part 0.75 the right half gets min(1.5, 1) = 1, so 0 degrees, and the left max(0.5, 0) =
  // 0.5, so -90 degrees: three quarters are coloured.
  return (
    <View style={[styles.disc, { width: size, height: size, borderRadius: size / 2, borderColor: color }]}>
      {half('right', Math.min(part * 2, 1))}
      {half('left', Math.max(part * 2 - 1, 0))}
    </View>
  );
}

/**
 * The fixed direction keeps left and right from being swapped in a right-to-left app, which would
 * reverse the filling. With content-box the border lies outside the given size, so the halves fit
 * the inside exactly.
 */
const styles = StyleSheet.create({
  disc: { direction: 'ltr', borderWidth: 1, boxSizing: 'content-box' },
  half: { position: 'absolute', top: 0, overflow: 'hidden' },
});
