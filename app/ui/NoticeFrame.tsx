import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useDimensions } from '@/theme/dimensions';

import { FadeInView, Overlay } from './overlay';
import { sharedStyles } from './sharedStyles';
import { Touchable } from './Touchable';

const WIDEST = 440;
const MASK_OPACITY = 0.8;

type Props = {
  title: string;
  children: ReactNode;
  /** For one that takes the place of another: the window stays dark. */
  isAtOnce?: boolean;
};

/** A white box over the darkened window, up while it is drawn. Its colours are the same in every theme. */
export function NoticeFrame({ title, children, isAtOnce }: Props) {
  const window = useDimensions();
  const size = {
    width: Math.min(window.width - 60, WIDEST),
    // A phone on its side has no 200 points to spare.
    maxHeight: Math.max(window.height - 200, Math.min(window.height - 40, 320)),
  };
  return (
    <Overlay label={title}>
      {isAtOnce ? (
        <View style={[styles.mask, { opacity: MASK_OPACITY }]} />
      ) : (
        <FadeInView opacity={MASK_OPACITY} style={styles.mask} />
      )}
      <View style={styles.centre}>
        {/* The first thing that can hold the focus gets it: no link or button looks chosen. */}
        <View role="dialog" aria-label={title} tabIndex={-1} style={[styles.box, size]}>
          <View style={styles.title}>
            <Text style={[sharedStyles.textRegular, styles.titleText]}>{title}</Text>
          </View>
          {children}
        </View>
      </View>
    </Overlay>
  );
}

type ButtonProps = {
  title: string;
  onPress: () => void;
  /** For the way out that the notice doesn't ask for. */
  isQuiet?: boolean;
  /** For the one step that is left. */
  isLarge?: boolean;
};

export const NoticeButton = ({ title, onPress, isQuiet, isLarge }: ButtonProps) => (
  <Touchable
    style={[styles.button, isQuiet ? styles.quiet : styles.main, isLarge && styles.large]}
    onPress={onPress}
  >
    <Text
      style={[
        sharedStyles.textRegular,
        styles.label,
        isQuiet ? styles.quietLabel : styles.mainLabel,
        isLarge && styles.largeLabel,
      ]}
    >
      {title}
    </Text>
  </Touchable>
);

const styles = StyleSheet.create({
  mask: { ...StyleSheet.absoluteFill, backgroundColor: '#000000' },
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: 20 },
  box: {
    backgroundColor: '#ffffff',
    borderRadius: 5,
    padding: 15,
    alignItems: 'center',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  title: { height: 50, justifyContent: 'flex-end', paddingBottom: 10 },
  titleText: { fontSize: 15, color: '#0d0e12' },
  button: {
    width: 190,
    maxWidth: '100%',
    height: 40,
    marginTop: 15,
    borderRadius: 3,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { fontSize: 14 },
  main: { backgroundColor: '#08c15c' },
  mainLabel: { color: '#ffffff' },
  quiet: { backgroundColor: '#ffffff' },
  quietLabel: { color: '#a2a2a2' },
  large: { width: 200 },
  largeLabel: { fontSize: 15 },
});
