/*
 * Shows the user's picture and details as a form. What has been entered, whether it differs and
 * how it is saved come from `useProfileForm`; this screen connects the fields to it, opens the
 * image picker and moves the focus along. Server settings decide whether the name and the picture
 * may be changed, and the username is never editable. The button and the keyboard's submit in the
 * last field both end in `submit`.
 */
import { useRef } from 'react';
import { Keyboard, KeyboardAvoidingView, ScrollView, StyleSheet, type TextInput, View } from 'react-native';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { pickers } from '@/platform/pickers';
import { Avatar } from '@/screens/shared/Avatar';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { useProfileForm } from './useProfileForm';

/** Changes the user's own picture, name, company and title. */
export function UserInfoView() {
  const { auxiliaryBackground } = useColors();
  const { username = '' } = useAppSelector(getUserSelector);
  // A setting that is missing counts as a no, so the name and picture stay locked until the server
  // is known to allow the change.
  const canRename = Boolean(useAppSelector(({ settings }) => settings.Accounts_AllowRealNameChange));
  const canChangePicture = Boolean(useAppSelector(({ settings }) => settings.Accounts_AllowUserAvatarChange));
  const { form, change, picture, setPicture, isChanged, isSaving, save } = useProfileForm();
  // With these the keyboard's Next key goes from the name to the company and from there to the
  // title. The name needs none, since no field leads to it.
  const company = useRef<TextInput>(null);
  const title = useRef<TextInput>(null);

  // The picture is only put into the form here. Saving is left to `submit`, so a picture can still
  // be replaced by another before that.
  const pickImage = async () => {
    logEvent(events.PROFILE_PICK_AVATAR);
    try {
      const chosen = await pickers.chooseAvatar();
      // Coming back without a picture is logged as the same event as an error, but the user sees a
      // message only when something was thrown.
      if (chosen) setPicture(chosen);
      else logEvent(events.PROFILE_PICK_AVATAR_F);
    } catch (error) {
      logEvent(events.PROFILE_PICK_AVATAR_F);
      showFailure(error);
    }
  };
  const submit = () => {
    Keyboard.dismiss();
    // The promise isn't awaited here. The button shows progress through `isSaving`, which comes
    // from the hook.
    void save();
  };

  // A lock shows in two ways: the name field turns faded and read-only, and the avatar simply gets
  // no press handler. The button stays disabled until the form differs from what it started with
  // or was last given.
  return (
    <ThemedSafeAreaView testID="profile-view" style={{ backgroundColor: auxiliaryBackground }}>
      <ThemedStatusBar />
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={128} style={sharedStyles.container}>
        <ScrollView contentContainerStyle={styles.content} testID="profile-view-list" {...scrollPersistTaps}>
          <View style={styles.avatar} testID="profile-view-avatar">
            <Avatar
              text={username}
              avatar={picture}
              isStatic
              size={100}
              onPress={canChangePicture ? pickImage : undefined}
            />
          </View>
          <FormTextInput
            label="Halvora号"
            placeholder={i18n.t('Username')}
            value={username}
            editable={false}
            inputStyle={styles.locked}
            testID="profile-view-username"
          />
          <FormTextInput
            label={i18n.t('Name')}
            placeholder={i18n.t('Name')}
            value={form.name}
            onChangeText={(text) => change('name', text)}
            onSubmitEditing={() => company.current?.focus()}
            editable={canRename}
            inputStyle={canRename ? undefined : styles.locked}
            returnKeyType="next"
            testID="profile-view-name"
          />
          <FormTextInput
            label={i18n.t('my_company')}
            placeholder={i18n.t('my_company')}
            value={form.company}
            onChangeText={(text) => change('company', text)}
            onSubmitEditing={() => title.current?.focus()}
            inputRef={company}
            returnKeyType="next"
            testID="profile-view-company"
          />
          <FormTextInput
            label={i18n.t('my_title')}
            placeholder={i18n.t('my_title')}
            value={form.title}
            onChangeText={(text) => change('title', text)}
            onSubmitEditing={submit}
            inputRef={title}
            testID="profile-view-new-title"
          />
          <Button
            title={i18n.t('Save_Changes')}
            onPress={submit}
            disabled={!isChanged}
            loading={isSaving}
            style={styles.button}
            testID="profile-view-submit"
          />
        </ScrollView>
      </KeyboardAvoidingView>
    </ThemedSafeAreaView>
  );
}

/**
 * The form fills a phone but stops at 540 and is centred. On a screen 800 wide that leaves 130 at
 * either side, and with the padding of 15 the fields are 510 wide.
 */
const styles = StyleSheet.create({
  content: { width: '100%', maxWidth: 540, alignSelf: 'center', padding: 15 },
  avatar: { alignItems: 'center', marginTop: 5, marginBottom: 20 },
  locked: { opacity: 0.3 },
  button: { marginTop: 50 },
});
