/*
 * Shows one file in the space it is given: a refused one as a card with the reason, a video or
 * picture in its viewer, and anything else as a card with name and size. The checks run in that
 * order, and each one that does not apply falls through to the next. A viewer that fails reports
 * back, and the render after that ends at the card.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { uploadRefusalText } from '@/lib/canUploadFile';
import { formatSize } from '@/lib/formatSize';
import { device } from '@/platform/device';
import { files } from '@/platform/files';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { ImageViewer } from '@/ui/ImageViewer';
import { lazyPart } from '@/ui/lazyPart';
import { sharedStyles } from '@/ui/sharedStyles';

import { isImage, isVideo, type ShareAttachment } from './types';

const VideoPlace = ({ children }: { children: ReactNode }) => <View style={styles.preview}>{children}</View>;

/**
 * Made once for the module: a component created during a render would be a new type each time, and
 * the video would be mounted afresh.
 */
const KeptVideo = lazyPart(async () => (await import('@/screens/furtherScreens')).KeptVideo, VideoPlace);

/** The selected file, as large as there is room. */
export function SharePreview({ file, maxSize }: { file: ShareAttachment; maxSize?: number }) {
  // The state below holds the path that failed rather than a flag, so a failure counts for that
  // file only: given another path, the component tries again.
  const { path, name, size, refusal } = file;
  /** A kind of picture or video that this device can't show, though others may. */
  const [unreadable, setUnreadable] = useState<string>();
  // Comes before the viewers, so a file that won't be sent is never loaded just to be shown. The
  // size is given beside the reason, also where the type is what was refused.
  if (refusal) {
    const reason = uploadRefusalText(refusal, maxSize);
    return <IconPreview iconName="warning" title={reason} description={formatSize(size)} danger />;
  }
  // On iOS a video passes by here and ends as a card with the `camera` glyph.
  if (isVideo(file) && !device.isIOS && unreadable !== path) {
    return <KeptVideo uri={files.uri(path)} onFailure={() => setUnreadable(path)} />;
  }
  if (isImage(file) && !file.isTooLargeToDraw && unreadable !== path) {
    return (
      <View style={styles.preview} testID="share-view-image">
        <ImageViewer
          source={{ uri: files.uri(path) }}
          accessibilityLabel={name}
          onError={() => setUnreadable(path)}
        />
      </View>
    );
  }
  // Reached by other kinds of files and by pictures and videos that are not shown:
  // `application/pdf` gives `attach`, a picture too large to draw gives `image`.
  const iconName = isImage(file) ? 'image' : isVideo(file) ? 'camera' : 'attach';
  return <IconPreview iconName={iconName} title={name} description={formatSize(size)} />;
}

type CardProps = { iconName: GlyphName; title: string; description: string; danger?: boolean };

function IconPreview({ iconName, title, description, danger = false }: CardProps) {
  const { auxiliaryBackground, tintColor, dangerColor, titleText, bodyText } = useColors();
  return (
    <ScrollView
      style={[styles.preview, { backgroundColor: auxiliaryBackground }]}
      contentContainerStyle={styles.card}
      testID="share-view-card"
    >
      <CustomIcon name={iconName} size={56} color={danger ? dangerColor : tintColor} />
      <Text style={[sharedStyles.textMedium, styles.title, { color: titleText }]}>{title}</Text>
      <Text style={[sharedStyles.textRegular, styles.description, { color: bodyText }]}>{description}</Text>
    </ScrollView>
  );
}

/**
 * flexGrow lets the card fill the page, so a short text is centred, while a long name makes it
 * grow and scroll.
 */
const styles = StyleSheet.create({
  preview: { flex: 1, width: '100%' },
  card: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 8, padding: 24 },
  title: { maxWidth: '100%', fontSize: 16, textAlign: 'center' },
  description: { fontSize: 14 },
});
