import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, Text, type TextInput, View } from 'react-native';

import i18n from '@/i18n';
import type { RoomType } from '@/lib/rooms';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { getContext } from '@/sync/context';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import { FadeInView, Overlay } from '@/ui/overlay';
import { sharedStyles } from '@/ui/sharedStyles';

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
  const [isVisible, setVisible] = useState(false);
  const [code, setCode] = useState('');
  const [isRefused, setRefused] = useState(false);
  const [isJoining, setJoining] = useState(false);

  useImperativeHandle(ref, () => ({ show: () => setVisible(true) }), []);

  const join = async () => {
    const context = getContext();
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

  if (!isVisible) return null;
  return (
    <Dialog
      code={code}
      onChangeCode={setCode}
      isRefused={isRefused}
      isJoining={isJoining}
      onJoin={() => void join()}
      onCancel={() => setVisible(false)}
    />
  );
}

type DialogProps = {
  code: string;
  onChangeCode: (code: string) => void;
  isRefused: boolean;
  isJoining: boolean;
  onJoin: () => void;
  onCancel: () => void;
};

function Dialog({ code, onChangeCode, isRefused, isJoining, onJoin, onCancel }: DialogProps) {
  const colors = useColors();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  const input = useRef<TextInput>(null);

  useEffect(() => {
    // After the overlay has noted where the focus was, to give it back.
    const frame = requestAnimationFrame(() => input.current?.focus());
    return () => cancelAnimationFrame(frame);
  }, []);

  return (
    <Overlay onBack={onCancel}>
      <FadeInView style={styles.layer}>
        <View
          style={[
            StyleSheet.absoluteFill,
            { backgroundColor: colors.backdropColor, opacity: colors.backdropOpacity },
          ]}
        />
        <KeyboardAvoidingView
          behavior="padding"
          style={styles.centre}
          onStartShouldSetResponder={() => true}
          onResponderRelease={onCancel}
        >
          <View
            role="dialog"
            aria-label={i18n.t('Insert_Join_Code')}
            onStartShouldSetResponder={() => true}
            style={[
              styles.box,
              isMasterDetail && [sharedStyles.modalFormSheet, styles.sheet],
              { backgroundColor: colors.focusedBackground, borderColor: colors.borderColor },
            ]}
            testID="join-code"
          >
            <Text style={[sharedStyles.textSemibold, styles.title, { color: colors.titleText }]}>
              {i18n.t('Insert_Join_Code')}
            </Text>
            <FormTextInput
              inputRef={input}
              value={code}
              onChangeText={onChangeCode}
              onSubmitEditing={onJoin}
              onKeyPress={({ nativeEvent }) => {
                // A browser's text field keeps its keys to itself.
                if (nativeEvent.key === 'Escape') onCancel();
              }}
              returnKeyType="send"
              secureTextEntry
              placeholder={i18n.t('Join_Code')}
              error={
                isRefused
                  ? { error: 'error-code-invalid', reason: i18n.t('Code_or_password_invalid') }
                  : undefined
              }
              testID="join-code-input"
            />
            <View style={styles.buttons}>
              <Button
                title={i18n.t('Cancel')}
                type="secondary"
                backgroundColor={colors.chatComponentBackground}
                style={styles.button}
                onPress={onCancel}
                testID="join-code-cancel"
              />
              <Button
                title={i18n.t('Join')}
                loading={isJoining}
                style={styles.button}
                onPress={onJoin}
                testID="join-code-submit"
              />
            </View>
          </View>
        </KeyboardAvoidingView>
      </FadeInView>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1 },
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 16 },
  box: { alignSelf: 'stretch', padding: 16, borderRadius: 10, borderWidth: StyleSheet.hairlineWidth },
  sheet: { alignSelf: 'center', height: 'auto' },
  title: { fontSize: 16, textAlign: 'center', paddingVertical: 8 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 20 },
  button: { flex: 1, minWidth: 96, marginBottom: 0 },
});
