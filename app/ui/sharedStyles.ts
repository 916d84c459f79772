import { Platform, StyleSheet, type TextStyle } from 'react-native';

import { MAX_SCREEN_CONTENT_WIDTH } from '@/theme/layout';

// Each system finds its own pair of Latin and Chinese faces that match. Linux names a Latin face as its
// system font that goes with no Chinese one, so that name comes late.
const BROWSER_FONTS =
  '"Colour Emoji", -apple-system, "Segoe UI", "PingFang SC", "Noto Sans CJK SC", "Microsoft YaHei", system-ui, sans-serif';

type Weight = '400' | '500' | '600' | '700';

/** Phones turn "left" round in a right-to-left layout by themselves; a browser has to be told "start". */
const text = (weight: Weight, android: TextStyle): TextStyle => ({
  backgroundColor: 'transparent',
  ...Platform.select<TextStyle>({
    ios: { textAlign: 'left', fontFamily: 'System', fontWeight: weight },
    android: { textAlign: 'left', includeFontPadding: false, ...android },
    default: { textAlign: 'start' as 'left', fontFamily: BROWSER_FONTS, fontWeight: weight },
  }),
});

export const sharedStyles = StyleSheet.create({
  container: { flex: 1, flexDirection: 'column' },
  containerScrollView: { padding: 15, paddingBottom: 30 },
  tabletScreenContent: {
    alignSelf: 'center',
    justifyContent: 'center',
    width: MAX_SCREEN_CONTENT_WIDTH,
    // A tablet's app may have a part of the screen only, no wider than a phone.
    minWidth: 330,
  },
  modalFormSheet: {
    width: 540,
    maxWidth: '100%',
    height: 620,
    maxHeight: '100%',
    overflow: 'hidden',
    borderRadius: 10,
  },
  /** A presence mark over the lower corner of an avatar. */
  status: { position: 'absolute', bottom: -2, end: -2, borderRadius: 10 },
  textAlignCenter: { textAlign: 'center' },
  opacity5: { opacity: 0.5 },
  loginTitle: { fontSize: 20, marginVertical: 15, lineHeight: 28 },
  loginSubtitle: { fontSize: 16, lineHeight: 20, marginBottom: 15 },
  /** Of the screen that a bottom tab begins with. */
  tabTitle: { ...text('600', { fontFamily: 'sans-serif', fontWeight: 'bold' }), fontSize: 20 },
  separator: { height: StyleSheet.hairlineWidth },
  separatorTop: { borderTopWidth: StyleSheet.hairlineWidth },
  separatorBottom: { borderBottomWidth: StyleSheet.hairlineWidth },
  textRegular: text('400', { fontFamily: 'sans-serif', fontWeight: 'normal' }),
  textMedium: text('500', { fontFamily: 'sans-serif-medium', fontWeight: 'normal' }),
  textSemibold: text('600', { fontFamily: 'sans-serif', fontWeight: 'bold' }),
  textBold: text('700', { fontFamily: 'sans-serif', fontWeight: 'bold' }),
});
