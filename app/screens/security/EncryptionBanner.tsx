/*
 * Turns the banner value of the store into a line of text that leads to the matching screen, and
 * draws nothing while there is none. The drawing is left to EncryptionStrip, which is exported so
 * that a line without a target can look the same.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

/**
 * The keys are the values that encryption.banner can have, so a new value needs its entry here.
 * REQUEST_PASSWORD, for one, gives the title Enter_Your_E2E_Password and the screen
 * E2EEnterYourPasswordView.
 */
const ASKS = {
  SAVE_PASSWORD: { title: 'Save_Your_Encryption_Password', screen: 'E2ESaveYourPasswordView' },
  REQUEST_PASSWORD: { title: 'Enter_Your_E2E_Password', screen: 'E2EEnterYourPasswordView' },
} as const;

/** The way to the encryption password, as long as the user has to save or to enter it. */
export function EncryptionBanner() {
  const banner = useAppSelector((state) => state.encryption.banner);
  // Has to come before the lookup: without a banner there is no entry to take apart.
  if (!banner) return null;
  const { title, screen } = ASKS[banner];
  const open = () => {
    if (banner === 'SAVE_PASSWORD') logEvent(events.RL_GO_E2E_SAVE_PASSWORD);
    NavigationService.navigate(screen);
  };
  return <EncryptionStrip text={title} onPress={open} testID="encryption-banner" />;
}

type StripProps = { text: TextKey; onPress?: () => void; testID: string };

/** One line about encryption, which may lead somewhere. */
export function EncryptionStrip({ text, onPress, testID }: StripProps) {
  const { bannerBackground, bodyText, auxiliaryText, tintColor } = useColors();
  // Without onPress the line is a plain View, so it doesn't pass for something to press. The
  // chevron is left out on the same condition.
  const Line = onPress ? Touchable : View;
  return (
    <Line onPress={onPress} style={[styles.banner, { backgroundColor: bannerBackground }]} testID={testID}>
      <CustomIcon name="encrypted" size={16} color={tintColor} />
      <Text numberOfLines={2} style={[sharedStyles.textRegular, styles.text, { color: bodyText }]}>
        {i18n.t(text)}
      </Text>
      {onPress && <CustomIcon name="chevron-right" size={18} color={auxiliaryText} />}
    </Line>
  );
}

/**
 * A minimum height instead of a fixed one lets two lines of large text stretch the strip. The
 * negative offset draws an outline inside its edges.
 */
const styles = StyleSheet.create({
  banner: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    outlineOffset: -2,
  },
  text: { flex: 1, fontSize: 14, marginHorizontal: 8 },
});
