/*
 * Shows a room's announcement as one line of plain text, and the whole of it as formatted text in
 * a dialog. The banner itself remembers only whether the dialog is open. Whether the banner is
 * closed is for the parent to keep: the cross merely calls `onClose`, and the banner goes once
 * `isClosed` comes back true.
 */
import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { Markdown } from '@/screens/message/markdown/Markdown';
import { plainPreview } from '@/screens/message/plainPreview';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Dialog } from '@/ui/Dialog';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = {
  text?: string | null;
  /** The user has closed it; a new announcement opens it again. */
  isClosed?: boolean | null;
  onClose: () => void;
};

/** The room's announcement in one line under the header; a press shows all of it. */
export function AnnouncementBanner({ text, isClosed, onClose }: Props) {
  const { bannerBackground, bodyText, auxiliaryText } = useColors();
  // Stays true while another screen is in front, so the dialog comes back when the user returns.
  const [isOpen, setOpen] = useState(false);
  // A table in it opens a screen, which the dialog would cover.
  const isInFront = useIsFocused();
  // Stands after the hooks, since React needs them called in the same order on every render.
  if (!text || isClosed) return null;
  return (
    <View style={[styles.bar, { backgroundColor: bannerBackground }]} testID="room-view-banner">
      <Touchable onPress={() => setOpen(true)} style={styles.line}>
        <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.preview, { color: bodyText }]}>
          {plainPreview(text)}
        </Text>
      </Touchable>
      <Touchable onPress={onClose} accessibilityLabel={i18n.t('Close')} style={styles.close}>
        <CustomIcon name="close" size={20} color={auxiliaryText} />
      </Touchable>
      {isOpen && isInFront && <Announcement text={text} onClose={() => setOpen(false)} />}
    </View>
  );
}

/**
 * Closing this leaves the banner in place, as its `onClose` only resets `isOpen`. The title lies
 * outside the scroll view and so stays in sight above a long text.
 */
function Announcement({ text, onClose }: { text: string; onClose: () => void }) {
  const { titleText } = useColors();
  return (
    <Dialog label={i18n.t('Announcement')} onClose={onClose} style={styles.box} testID="announcement">
      <Text style={[sharedStyles.textSemibold, styles.title, { color: titleText }]}>
        {i18n.t('Announcement')}
      </Text>
      <ScrollView style={styles.scroll}>
        <Markdown msg={text} />
      </ScrollView>
    </Dialog>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  line: { flex: 1, minHeight: 44, justifyContent: 'center', paddingStart: 16 },
  preview: { fontSize: 14 },
  close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  box: { maxWidth: 420, padding: 20, gap: 12 },
  title: { fontSize: 16 },
  scroll: { maxHeight: 100 },
});
