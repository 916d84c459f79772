/*
 * A dialog that its parent opens through a ref and that closes itself on cancel or success. The
 * button and the keyboard both run join, which sends the code and calls onJoin once the server
 * accepts it. A failed request leaves the dialog open with an error under the input.
 */
import { type Ref, useImperativeHandle, useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import type { RoomType } from '@/lib/rooms';
import { useAppSelector } from '@/store';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import { Dialog, DialogButtons, DialogInput } from '@/ui/Dialog';
import { sharedStyles } from '@/ui/sharedStyles';

/**
 * There is no hide here: closing is the dialog's own affair, and a parent learns of success
 * through onJoin.
 */
export type JoinCodeHandle = { show(): void };

type Props = {
  ref?: Ref<JoinCodeHandle>;
  rid: string;
  t: RoomType;
  /** The user has become a member. */
  onJoin: () => void;
};

/** Asks for the code of a room that needs one to join. What was typed stays for the next time. */
export function JoinCode({ ref, rid, t, onJoin }: Props) {
  const { titleText } = useColors();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  // Kept apart from the code, so that hiding the dialog doesn't clear what was typed.
  const [isVisible, setVisible] = useState(false);
  const [code, setCode] = useState('');
  const [isRefused, setRefused] = useState(false);
  const [isJoining, setJoining] = useState(false);

  // The state setter never changes, so the handle can be made once, without dependencies.
  useImperativeHandle(ref, () => ({ show: () => setVisible(true) }), []);

  const join = async () => {
    const context = getContext();
    // The keyboard's send key comes here too, past the busy button, so a submit during a pending
    // request has to be stopped here.
    if (!context || isJoining) return;
    setJoining(true);
    try {
      await context.client.joinRoom(rid, code, t);
      onJoin();
      setVisible(false);
    } catch {
      setRefused(true);
    }
    setJoining(false);
  };

  // Must stay below the hooks, which React needs in the same order on each render, shown or not.
  if (!isVisible) return null;
  const close = () => setVisible(false);
  return (
    <Dialog
      label={i18n.t('Insert_Join_Code')}
      onClose={close}
      closesBeside={false}
      style={[styles.box, isMasterDetail && [sharedStyles.modalFormSheet, styles.sheet]]}
      testID="join-code"
    >
      <Text style={[sharedStyles.textSemibold, styles.title, { color: titleText }]}>
        {i18n.t('Insert_Join_Code')}
      </Text>
      <DialogInput
        value={code}
        onChangeText={setCode}
        onSubmitEditing={join}
        returnKeyType="send"
        secureTextEntry
        placeholder={i18n.t('Join_Code')}
        error={
          isRefused ? { error: 'error-code-invalid', reason: i18n.t('Code_or_password_invalid') } : undefined
        }
        testID="join-code-input"
      />
      <DialogButtons
        confirmText={i18n.t('Join')}
        onConfirm={join}
        onCancel={close}
        isBusy={isJoining}
        confirmTestID="join-code-submit"
        cancelTestID="join-code-cancel"
      />
    </Dialog>
  );
}

const styles = StyleSheet.create({
  box: { padding: 16 },
  sheet: { height: 'auto' },
  title: { fontSize: 16, textAlign: 'center', paddingVertical: 8 },
});
