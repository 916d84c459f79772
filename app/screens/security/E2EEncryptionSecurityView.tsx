/*
 * Lets the user change the encryption password or reset their own keys. Both sections hand a
 * question and a job to `ask`, which runs the job only after confirmation and turns its rejection
 * into a message. Jobs therefore let errors pass through and handle only what follows success. The
 * password section appears only while encryption is enabled; the reset is offered either way.
 */
import { type ReactNode, useState } from 'react';
import { Keyboard, StyleSheet, Text, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { showConfirmationAlert, showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { isCancelled } from '@/lib/cancelled';
import { events, logError, logEvent } from '@/lib/log';
import { isFailure } from '@/platform/failure';
import { useAppDispatch, useAppSelector } from '@/store';
import { logout } from '@/store/actions/login';
import { getContext, isCurrent, type ServerContext } from '@/sync/context';
import { changePassword } from '@/sync/encryption/ownKeys';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { EncryptionBanner } from './EncryptionBanner';
import { Explanation } from './Explanation';

/**
 * `failed` is shown for an error the app can be sure of, `unanswered` when no answer came and the
 * change may have taken effect all the same.
 */
type Question = { message: TextKey; yes: TextKey; failed: TextKey; unanswered: TextKey };

/** Asks first, and tells when it failed. What the user calls off has not happened. */
function ask({ message, yes, failed, unanswered }: Question, run: (context: ServerContext) => Promise<void>) {
  // Taken before the question is shown: the job runs for the workspace where the user was asked,
  // even if another is current when they confirm.
  const context = getContext();
  if (!context) return;
  showConfirmationAlert({
    message: i18n.t(message),
    confirmationText: i18n.t(yes),
    // The rejection is caught here, as nobody waits for the job.
    onPress: () =>
      void run(context).catch((error) => {
        // Comes before logging, so a cancelled job leaves neither a log entry nor a dialog.
        if (isCancelled(error)) return;
        logError(error);
        showErrorAlert(i18n.t(isFailure(error, 'Answer_missing') ? unanswered : failed));
      }),
  });
}

/** Changes the encryption password, or gives the user new keys. */
export function E2EEncryptionSecurityView() {
  const { backgroundColor } = useColors();
  const isEnabled = useAppSelector((state) => state.encryption.enabled);
  return (
    <ThemedSafeAreaView style={{ backgroundColor }} testID="e2e-encryption-security-view">
      <ThemedStatusBar />
      <EncryptionBanner />
      <List.Container>
        {isEnabled && (
          <>
            <PasswordSection />
            <List.Separator />
          </>
        )}
        <ResetSection />
      </List.Container>
    </ThemedSafeAreaView>
  );
}

type SectionProps = { title: TextKey; description: TextKey; children: ReactNode };

/**
 * The frame both sections share: a heading, its explanation, and the controls given as children.
 */
function Section({ title, description, children }: SectionProps) {
  const { titleText } = useColors();
  return (
    <View style={styles.section}>
      <Text accessibilityRole="header" style={[sharedStyles.textMedium, styles.title, { color: titleText }]}>
        {i18n.t(title)}
      </Text>
      <Explanation text={description} />
      {children}
    </View>
  );
}

/**
 * Keeps the typed password in local state until a change succeeds; after a failure it stays in the
 * field for another try.
 */
function PasswordSection() {
  const userId = useAppSelector((state) => state.login.user.id);
  const [password, setPassword] = useState('');
  const [isSaving, setSaving] = useState(false);

  const save = () => {
    // The keyboard's send key calls this too, and the button's disabled state doesn't hold it
    // back, so blank input and a save under way are checked here. Trimming serves only this check:
    // " abc " is sent with its spaces.
    if (!password.trim() || isSaving || !userId) return;
    const question = {
      message: 'E2E_encryption_change_password_message',
      yes: 'E2E_encryption_change_password_confirmation',
      failed: 'E2E_encryption_change_password_error',
      unanswered: 'Encryption_password_unsure',
    } as const;
    // The job keeps the password as it was when `save` ran.
    ask(question, async (context) => {
      logEvent(events.E2E_SEC_CHANGE_PASSWORD);
      // Set only after confirmation, so the button shows no progress while the question is open.
      setSaving(true);
      try {
        await changePassword(context, userId, password);
      } finally {
        // Also runs on failure, so that the user can try again; the error then goes on to `ask`.
        setSaving(false);
      }
      // Reached only when the change succeeded, since a rejection leaves the job above.
      AppEventEmitter.emit('Toast', { message: i18n.t('E2E_encryption_change_password_success') });
      setPassword('');
      Keyboard.dismiss();
    });
  };

  return (
    <Section
      title="E2E_encryption_change_password_title"
      description="E2E_encryption_change_password_description"
    >
      <FormTextInput
        placeholder={i18n.t('New_Password')}
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={save}
        secureTextEntry
        returnKeyType="send"
        testID="e2e-encryption-security-view-password"
      />
      <Button
        title={i18n.t('Save_Changes')}
        onPress={save}
        disabled={!password.trim()}
        loading={isSaving}
        style={styles.button}
        testID="e2e-encryption-security-view-change-password"
      />
    </Section>
  );
}

/**
 * Has new keys made by way of the server, then logs the user out.
 */
function ResetSection() {
  const { chatComponentBackground } = useColors();
  const dispatch = useAppDispatch();

  const reset = () => {
    const question = {
      message: 'E2E_encryption_reset_message',
      yes: 'E2E_encryption_reset_confirmation',
      failed: 'E2E_encryption_reset_error',
      unanswered: 'Answer_missing',
    } as const;
    ask(question, async (context) => {
      logEvent(events.E2E_SEC_RESET_OWN_KEY);
      // The logout follows only a truthy answer; a rejection goes to `ask` and leaves the user
      // logged in.
      if (!(await context.client.e2eResetOwnKey())) return;
      // The user may have moved to another workspace during the wait, and the logout must not hit
      // that one.
      if (isCurrent(context)) dispatch(logout(true));
    });
  };

  return (
    <Section title="E2E_encryption_reset_title" description="E2E_encryption_reset_description">
      <Button
        title={i18n.t('E2E_encryption_reset_button')}
        type="secondary"
        onPress={reset}
        backgroundColor={chatComponentBackground}
        style={styles.button}
        testID="e2e-encryption-security-view-reset-key"
      />
    </Section>
  );
}

const styles = StyleSheet.create({
  section: { paddingHorizontal: 16, paddingVertical: 12 },
  title: { fontSize: 16, marginBottom: 8 },
  button: { marginTop: 15, marginBottom: 0 },
});
