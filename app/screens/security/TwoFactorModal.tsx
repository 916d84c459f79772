/*
 * Waits for TWO_FACTOR events and keeps the request it shows in state. The user's answer goes back
 * through the request itself, by submit or cancel, so the caller never deals with the modal. A
 * request leaves the screen when it is answered, given up or aborted from outside, and one that is
 * still shown when the modal goes is cancelled. Prompt holds the typed text and turns a password
 * into its digest before handing it over.
 */
import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { useEffect, useState } from 'react';
import { type KeyboardTypeOptions, StyleSheet, Text } from 'react-native';

import { hasMemberServices } from '@/client/operations/membership';
import i18n, { type TextKey } from '@/i18n';
import { AppEventEmitter, type TwoFactorRequest } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import { nameServer } from '@/lib/nameServer';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import { AccountName } from '@/ui/AccountName';
import { Dialog, DialogButtons, DialogInput } from '@/ui/Dialog';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

/**
 * Just the title is required: without an explanation no paragraph is drawn, and without a keyboard
 * the field gets none named.
 */
type Wording = { title: TextKey; explanation?: TextKey; keyboard?: KeyboardTypeOptions };

const { SHA256 } = CryptoDigestAlgorithm;

const OTHER: Wording = { title: 'Two_Factor_Authentication' };
/**
 * The type admits undefined, so a lookup has to reckon with a method that isn't listed. Such a
 * method, or none at all, gets OTHER: a title and the field, with no explanation.
 */
const WORDINGS: Record<string, Wording | undefined> = {
  totp: {
    title: 'Two_Factor_Authentication',
    explanation: 'Open_your_authentication_app_and_enter_the_code',
    // Who has lost their authenticator types a recovery code, which has letters.
    keyboard: 'numbers-and-punctuation',
  },
  email: {
    title: 'Two_Factor_Authentication',
    explanation: 'Verify_your_email_for_the_code_we_sent',
    keyboard: 'number-pad',
  },
  password: {
    title: 'Please_enter_your_password',
    explanation: 'For_your_security_you_must_enter_your_current_password_to_continue',
  },
};

/**
 * Without a context the whole chain is skipped and nothing is sent. A failure is logged, and the
 * prompt stays as it is.
 */
const resendCode = () => getContext()?.client.sendEmailCode().catch(logError);

/** Asks for the second factor that a call was refused without. */
export function TwoFactorModal() {
  const [request, setRequest] = useState<TwoFactorRequest>();
  // A field that takes over from the one before would keep its text.
  const [count, setCount] = useState(0);
  // Another may have taken its place meanwhile.
  const close = (ended: TwoFactorRequest) => setRequest((shown) => (shown === ended ? undefined : shown));

  // Subscribes once. The functions it holds on to are those of the first drawing, which does no
  // harm as they work through state setters and never read the state directly.
  useEffect(() => {
    const show = (next: TwoFactorRequest) => {
      setRequest(next);
      setCount((shown) => shown + 1);
      // The signal may fire long after its question was answered. If A is aborted while B is
      // shown, close finds that B isn't A and leaves it.
      next.ended.addEventListener('abort', () => close(next));
    };
    AppEventEmitter.on('TWO_FACTOR', show);
    return () => AppEventEmitter.off('TWO_FACTOR', show);
  }, []);
  // The form that waits for it goes too, as when a phone's system draws the app anew, and the next question would wait for ever.
  useEffect(() => () => request?.cancel(), [request]);

  if (!request) return null;

  // Closing changes the request, and the effect above then cancels it once more, so cancel has to
  // bear being called twice.
  const cancel = () => {
    close(request);
    request.cancel();
  };
  // The state change of close takes effect after this function, so submit comes before the cancel
  // of the effect above. An await between the two lines could turn that round, and the answer
  // would be lost. It also means that a cancel after submit must change nothing.
  const send = (code: string) => {
    close(request);
    request.submit(code);
  };
  // The first question is drawn with key 1 and the next with key 2, so React builds a new Prompt
  // whose code is empty.
  return <Prompt key={count} request={request} onSend={send} onCancel={cancel} />;
}

type PromptProps = { request: TwoFactorRequest; onSend: (code: string) => void; onCancel: () => void };

/**
 * Serves every method with one form: the method picks the wording, the keyboard, the hiding of the
 * text and the link that sends the code again.
 */
function Prompt({ request, onSend, onCancel }: PromptProps) {
  const { server, account, method = '', invalid } = request;
  const { backgroundColor, titleText, actionTintColor } = useColors();
  const [code, setCode] = useState('');
  const isPassword = method === 'password';
  // Decides two things below: another server is named in the dialog, and its password field
  // doesn't ask for the saved current password through autoComplete.
  const isOwnServer = hasMemberServices({ server });
  // For 'email' this gives the hint about the mailed code and the number pad, while 'password'
  // names no keyboard and leaves it undefined.
  const { title, explanation, keyboard } = WORDINGS[method] ?? OTHER;

  // The server compares digests: the password itself stays here.
  const send = async () => onSend(isPassword ? await digestStringAsync(SHA256, code) : code);

  return (
    <Dialog
      label={i18n.t(title)}
      onClose={onCancel}
      closesBeside={false}
      style={[styles.box, { backgroundColor }]}
      testID="two-factor"
    >
      <Text style={[sharedStyles.textMedium, styles.title, { color: titleText }]}>{i18n.t(title)}</Text>
      {account ? (
        <Text
          style={[sharedStyles.textMedium, styles.owner, { color: titleText }]}
          testID="two-factor-account"
        >
          {account}
        </Text>
      ) : null}
      {/* A server that isn't the app's own must not get the password of another. */}
      {!isOwnServer ? (
        <Text
          style={[sharedStyles.textMedium, styles.owner, { color: titleText }]}
          testID="two-factor-server"
        >
          {nameServer(server)}
        </Text>
      ) : null}
      {explanation ? (
        <Text style={[sharedStyles.textRegular, styles.explanation, { color: titleText }]}>
          {i18n.t(explanation)}
        </Text>
      ) : null}
      {isPassword ? <AccountName name={account} /> : null}
      <DialogInput
        value={code}
        onChangeText={setCode}
        onSubmitEditing={send}
        secureTextEntry={isPassword}
        keyboardType={keyboard}
        textContentType={isPassword ? 'password' : 'oneTimeCode'}
        autoComplete={!isPassword ? 'one-time-code' : isOwnServer ? 'current-password' : undefined}
        returnKeyType="send"
        error={invalid ? { error: true, reason: i18n.t('Code_or_password_invalid') } : undefined}
        testID="two-factor-input"
      />
      {method === 'email' ? (
        <Touchable accessibilityRole="link" onPress={resendCode} style={styles.resend}>
          <Text style={[sharedStyles.textMedium, styles.link, { color: actionTintColor }]}>
            {i18n.t('Send_me_the_code_again')}
          </Text>
        </Touchable>
      ) : null}
      <DialogButtons
        confirmText={i18n.t('Send')}
        onConfirm={send}
        onCancel={onCancel}
        confirmTestID="two-factor-send"
      />
    </Dialog>
  );
}

const styles = StyleSheet.create({
  box: { maxWidth: 360, padding: 20 },
  title: { fontSize: 17, lineHeight: 24, textAlign: 'center' },
  owner: { fontSize: 14, lineHeight: 20, textAlign: 'center', marginTop: 4 },
  explanation: { fontSize: 14, lineHeight: 21, textAlign: 'center', marginTop: 8, marginBottom: 6 },
  resend: { height: 44, alignItems: 'center', justifyContent: 'center' },
  link: { fontSize: 14 },
});
