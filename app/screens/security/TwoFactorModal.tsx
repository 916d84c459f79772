import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { useEffect, useRef, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, Text, type TextInput, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { AppEventEmitter, type TwoFactorRequest } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import { useColors } from '@/theme';
import { getContext } from '@/sync/context';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import { FadeInView, Overlay } from '@/ui/overlay';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Wording = { title: TextKey; explanation?: TextKey; isNumber?: boolean };

const { SHA256 } = CryptoDigestAlgorithm;

const OTHER: Wording = { title: 'Two_Factor_Authentication' };
const WORDINGS: Record<string, Wording | undefined> = {
  totp: {
    title: 'Two_Factor_Authentication',
    explanation: 'Open_your_authentication_app_and_enter_the_code',
    isNumber: true,
  },
  email: {
    title: 'Two_Factor_Authentication',
    explanation: 'Verify_your_email_for_the_code_we_sent',
    isNumber: true,
  },
  password: {
    title: 'Please_enter_your_password',
    explanation: 'For_your_security_you_must_enter_your_current_password_to_continue',
  },
};

const resendCode = () => getContext()?.client.sendEmailCode().catch(logError);

/** Asks for the second factor that a call was refused without. */
export function TwoFactorModal() {
  const [request, setRequest] = useState<TwoFactorRequest>();
  // A field that takes over from the one before would keep its text.
  const [count, setCount] = useState(0);

  useEffect(() => {
    const show = (next: TwoFactorRequest) => {
      setRequest(next);
      setCount((shown) => shown + 1);
    };
    AppEventEmitter.on('TWO_FACTOR', show);
    return () => AppEventEmitter.off('TWO_FACTOR', show);
  }, []);

  if (!request) return null;

  const cancel = () => {
    setRequest(undefined);
    request.cancel();
  };
  const send = (code: string) => {
    setRequest(undefined);
    request.submit(code);
  };
  return (
    <Overlay onBack={cancel}>
      <Prompt key={count} request={request} onSend={send} onCancel={cancel} />
    </Overlay>
  );
}

type PromptProps = { request: TwoFactorRequest; onSend: (code: string) => void; onCancel: () => void };

function Prompt({ request: { method = '', invalid }, onSend, onCancel }: PromptProps) {
  const colors = useColors();
  const [code, setCode] = useState('');
  const inputRef = useRef<TextInput>(null);
  const isPassword = method === 'password';
  const { title, explanation, isNumber } = WORDINGS[method] ?? OTHER;

  useEffect(() => {
    // After the overlay has noted where the focus was, to give it back.
    const frame = requestAnimationFrame(() => inputRef.current?.focus());
    return () => cancelAnimationFrame(frame);
  }, []);

  // The server compares digests: the password itself stays here.
  const send = async () => onSend(isPassword ? await digestStringAsync(SHA256, code) : code);

  return (
    <FadeInView style={styles.layer}>
      <View style={[styles.backdrop, { backgroundColor: colors.backdropColor }]} />
      <KeyboardAvoidingView behavior="padding" style={styles.centre} testID="two-factor">
        <View
          role="dialog"
          aria-label={i18n.t(title)}
          style={[styles.box, { backgroundColor: colors.backgroundColor, borderColor: colors.borderColor }]}
        >
          <Text style={[sharedStyles.textMedium, styles.title, { color: colors.titleText }]}>
            {i18n.t(title)}
          </Text>
          {explanation ? (
            <Text style={[sharedStyles.textRegular, styles.explanation, { color: colors.titleText }]}>
              {i18n.t(explanation)}
            </Text>
          ) : null}
          <FormTextInput
            inputRef={inputRef}
            value={code}
            onChangeText={setCode}
            onSubmitEditing={send}
            secureTextEntry={isPassword}
            keyboardType={isNumber ? 'number-pad' : 'default'}
            textContentType={isPassword ? 'password' : 'oneTimeCode'}
            autoComplete={isPassword ? 'current-password' : 'one-time-code'}
            returnKeyType="send"
            error={invalid ? { error: true, reason: i18n.t('Code_or_password_invalid') } : undefined}
            testID="two-factor-input"
          />
          {method === 'email' ? (
            <Touchable accessibilityRole="link" onPress={resendCode} style={styles.resend}>
              <Text style={[sharedStyles.textMedium, styles.link, { color: colors.actionTintColor }]}>
                {i18n.t('Send_me_the_code_again')}
              </Text>
            </Touchable>
          ) : null}
          <View style={styles.buttons}>
            <Button
              title={i18n.t('Cancel')}
              type="secondary"
              backgroundColor={colors.chatComponentBackground}
              onPress={onCancel}
              style={styles.button}
            />
            <Button title={i18n.t('Send')} onPress={send} style={styles.button} testID="two-factor-send" />
          </View>
        </View>
      </KeyboardAvoidingView>
    </FadeInView>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1 },
  backdrop: { ...StyleSheet.absoluteFill, opacity: 0.4 },
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  box: { width: '100%', maxWidth: 360, padding: 20, borderRadius: 14, borderWidth: StyleSheet.hairlineWidth },
  title: { fontSize: 17, lineHeight: 24, textAlign: 'center' },
  explanation: { fontSize: 14, lineHeight: 21, textAlign: 'center', marginTop: 8, marginBottom: 6 },
  resend: { height: 44, alignItems: 'center', justifyContent: 'center' },
  link: { fontSize: 14 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 20 },
  button: { flex: 1, marginBottom: 0 },
});
