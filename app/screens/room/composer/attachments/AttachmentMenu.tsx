/*
 * Shows a row of sources and carries the files from the pressed one to the caller. A press closes
 * the menu, waits for the source's picker, runs the result through the upload check unless the
 * source is marked isUnchecked, and calls onChoose with what is left. The check itself tells the
 * user about refused files and removes them, so nothing is reported here for those. Failures on
 * the way are logged under the source's own event and shown.
 */
import { StyleSheet, Text, View } from 'react-native';

import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import type { KeptFile } from '@/platform/files.types';
import { pickers } from '@/platform/pickers';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { hasKeyboard } from '../hasKeyboard';
import { ANY_SIZE, useUploadCheck } from './useUploadCheck';

/**
 * A picker resolves to undefined when nothing came of it. The event serves as React key and test
 * ID as well, so no two sources may share one.
 */
type Source = {
  label: string;
  icon: GlyphName;
  event: 'PHOTO' | 'VIDEO' | 'LIBRARY' | 'FILE';
  pick: (place: string) => Promise<KeptFile[] | undefined>;
  /** The next screen looks at what was chosen. */
  isUnchecked?: boolean;
};

/**
 * Turns a picker of one file into one of a list. undefined is passed on as it is: wrapped as
 * [undefined], it would get past the test for no files in choose.
 */
const one = (pick: (place: string) => Promise<KeptFile | undefined>) => async (place: string) => {
  const file = await pick(place);
  return file && [file];
};

const CAMERA: Source[] = [
  { label: '拍照', icon: 'camera-photo', event: 'PHOTO', pick: one(pickers.takePhoto) },
  { label: '录像', icon: 'camera', event: 'VIDEO', pick: one(pickers.takeVideo) },
];

/**
 * The pickers are stored as bare functions and called without their object, so they can't rely on
 * this.
 */
const SOURCES: Source[] = [
  // In a browser on a computer these two would only ask for a file, as the others do.
  ...(hasKeyboard ? [] : CAMERA),
  { label: '图片库', icon: 'image', event: 'LIBRARY', pick: pickers.chooseFromLibrary, isUnchecked: true },
  { label: '文件', icon: 'attach', event: 'FILE', pick: pickers.chooseFiles },
];

type Props = {
  /** Names the room that the files are for, also after a restart; empty where they go to several. */
  place: string;
  onClose: () => void;
  /**
   * Gets at least one file; an empty list is held back.
   */
  onChoose: (files: KeptFile[]) => void;
};

/** Where files to send can come from. */
export function AttachmentMenu({ place, onClose, onChoose }: Props) {
  const { borderColor, chatComponentBackground, controlText, auxiliaryTintColor } = useColors();
  const check = useUploadCheck();

  // The menu closes before the picker opens, so it is gone even if the user picks nothing or the
  // picker fails.
  const choose = async ({ event, pick, isUnchecked }: Source) => {
    logEvent(events[`ROOM_BOX_ACTION_${event}`]);
    onClose();
    try {
      const picked = await pick(place);
      if (!picked) return;
      // Only a recording made for a room is free of the limit. A video picked under FILE gets
      // undefined, which makes the check use its default of 3,000,000 bytes.
      const isRoomVideo = event === 'VIDEO' && place !== '';
      const allowed = isUnchecked ? picked : check(picked, isRoomVideo ? ANY_SIZE : undefined);
      if (allowed.length > 0) onChoose(allowed);
    } catch (error) {
      // Errors thrown by the check or by onChoose end up here too, not only those of the picker.
      logEvent(events[`ROOM_BOX_ACTION_${event}_F`]);
      showFailure(error);
    }
  };

  return (
    <View style={[styles.panel, { borderColor }]} testID="messagebox-attachments">
      {SOURCES.map((source) => (
        <Touchable
          key={source.event}
          onPress={() => void choose(source)}
          style={styles.item}
          testID={`messagebox-attach-${source.event.toLowerCase()}`}
        >
          <View style={[styles.tile, { backgroundColor: chatComponentBackground }]}>
            <CustomIcon name={source.icon} size={24} color={auxiliaryTintColor} />
          </View>
          <Text style={[sharedStyles.textRegular, styles.label, { color: controlText }]}>{source.label}</Text>
        </Touchable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    height: 100,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-evenly',
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  item: { alignItems: 'center', gap: 6, minWidth: 64 },
  tile: { width: 40, height: 40, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  label: { fontSize: 12 },
});
