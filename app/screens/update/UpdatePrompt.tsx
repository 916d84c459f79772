/*
 * Joins two steps of an update: a notice that asks, and a download dialog that is mounted after
 * the user agrees. The owner of the ref starts it through showUpdate and passes the dialog
 * component along, so this module needs no import of it. Accepting stores both in state, and
 * closing the dialog clears that state and unmounts it.
 */
import { type ComponentType, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';
import { NoticeDialog, type NoticeDialogHandle } from '@/ui/NoticeDialog';
import { sharedStyles } from '@/ui/sharedStyles';

import type { Update } from './checkVersion';

type Download = ComponentType<{ update: Update; onClose: () => void }>;

export type UpdatePromptHandle = { showUpdate(update: Update, Download: Download): void };

/** Offers a newer app and, once the user wants it, shows how it arrives. */
export function UpdatePrompt({ ref }: { ref: Ref<UpdatePromptHandle> }) {
  const notice = useRef<NoticeDialogHandle>(null);
  // The component is kept inside an object because a state setter given a bare function would call
  // it instead of storing it.
  const [accepted, setAccepted] = useState<{ update: Update; Download: Download }>();

  useImperativeHandle(ref, () => ({
    showUpdate(update, Download) {
      // The last argument decides about the button for later: null leaves a forced update without
      // one, while the empty function keeps it and merely lets the notice go.
      notice.current?.show(
        '- 检测到版本更新 -',
        <ReleaseNotes {...update} />,
        '立即更新',
        '稍后再说',
        () => setAccepted({ update, Download }),
        update.isForced ? null : () => {},
      );
    },
  }));

  return (
    <>
      <NoticeDialog ref={notice} />
      {accepted ? (
        <accepted.Download update={accepted.update} onClose={() => setAccepted(undefined)} />
      ) : null}
    </>
  );
}

function ReleaseNotes({ version, notes }: Update) {
  const { tintColor } = useColors();
  return (
    <>
      <Text style={[sharedStyles.textRegular, styles.text]}>
        检测到最新版本:<Text style={{ color: tintColor }}>{version}</Text>
      </Text>
      <Text style={[sharedStyles.textRegular, styles.text, styles.notes]}>{notes}</Text>
    </>
  );
}

const styles = StyleSheet.create({
  // The notice is white in every theme.
  text: { fontSize: 12, lineHeight: 20, color: '#2f343d' },
  notes: { marginBottom: 8 },
});
