/*
 * Shows a form with a visitor's name, email, phone and custom fields, then the topic, tags and
 * custom fields of the conversation. Stored values come from the route params, while edits are
 * held apart in `typed`, so that `readChanges` can send the touched fields alone. `fieldKey` and
 * the fixed names key the typed text, the input refs and the focus order alike. Submitting an
 * input leads to the next one, and from the last one to `save`, which the button calls too.
 */
import { useRef, useState } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, Text, type TextInput, View } from 'react-native';

import type { CustomField } from '@/client/operations/types';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { useAnswer } from '@/screens/shared/useAnswer';
import { getContext } from '@/sync/context';
import { watchScreen } from '@/sync/watchScreen';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import { MultiSelectChips } from '@/ui/MultiSelect';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { addTag, fieldKey, lacksName, readChanges, type Typed } from './livechatForm';
import { useAvailableTags } from './useAvailableTags';

/**
 * `key` must be unique across the whole form, since typed text and input refs are stored under it.
 * `isFixed` makes the input read-only.
 */
type Field = { key: string; label: string; value?: string; isFixed?: boolean };

/**
 * The tag is its own label, so the chips' `onSelect` can hand `label` straight back as the tag.
 */
const toChip = (tag: string) => ({ value: tag, label: tag });

/** Changes what is kept of a visitor and of their conversation. */
export function LivechatEditView({ navigation, route }: ScreenProps<'LivechatEditView'>) {
  const { room, roomUser } = route.params;
  const { titleText, backgroundColor } = useColors();
  // Starts empty and is never filled with the stored values: a key in here means that the user
  // touched the field, and `readChanges` relies on that.
  const [typed, setTyped] = useState<Typed>({});
  const [tags, setTags] = useState(room.tags ?? []);
  const [newTag, setNewTag] = useState('');
  const [isSaving, setSaving] = useState(false);
  const inputs = useRef<Record<string, TextInput | null>>({});
  // A tag is offered only while the conversation lacks it, so tapping a chip moves it from one row
  // to the other.
  const available = useAvailableTags().filter((tag) => !tags.includes(tag));
  const { answer: custom } = useAnswer('fields', ({ client }) => client.getCustomFields());

  // Yields no fields until the answer is there. `filter` has made a new array by then, so
  // `reverse` leaves the answer itself in its order.
  const customFields = (scope: CustomField['scope'], values?: Record<string, string> | null): Field[] =>
    (custom?.customFields ?? [])
      .filter((field) => field.scope === scope && field.visibility !== 'hidden')
      .reverse()
      .map((field) => ({ key: fieldKey(field), label: field._id, value: values?.[field._id] }));

  // With `room.sms` the phone number can be seen but not edited, and `readChanges` leaves it out
  // as well.
  const visitorFields: Field[] = [
    { key: 'name', label: i18n.t('Name'), value: roomUser.name },
    { key: 'email', label: i18n.t('Email'), value: roomUser.visitorEmails?.[0]?.address },
    {
      key: 'phone',
      label: i18n.t('Phone'),
      value: roomUser.phone?.[0]?.phoneNumber,
      isFixed: Boolean(room.sms),
    },
    ...customFields('visitor', roomUser.livechatData),
  ];
  const topic: Field = { key: 'topic', label: i18n.t('Topic'), value: room.topic };
  const roomFields = customFields('room', room.livechatData);
  // Must follow the order in which the inputs are rendered, as `goOn` walks along it. The tags
  // input isn't a `Field`, so its key is put in by hand.
  const order = [...visitorFields, topic, { key: 'tags' }, ...roomFields].map(({ key }) => key);

  // Works out the list without setting state, so `save` can include a tag that was typed but not
  // yet added. With tags a and b, typing " a " gives b, a.
  const withNewTag = () => (newTag.trim() ? addTag(tags, newTag.trim()) : tags);
  const takeNewTag = () => {
    setTags(withNewTag());
    setNewTag('');
  };

  const save = async () => {
    const context = getContext();
    // A submit from the keyboard can come while a save is under way, and must not send a second
    // one.
    if (!context || isSaving) return;
    // Only a name that was touched and left blank stops the save; an untouched one is absent from
    // `typed` and passes.
    if (lacksName(typed)) {
      showErrorAlert(i18n.t('error-the-field-is-required', { field: i18n.t('Name') }), i18n.t('Oops'));
      return;
    }
    // Has to be taken before the request, because it is asked after the wait whether to still go
    // back.
    const isAwaited = watchScreen();
    setSaving(true);
    try {
      const { visitor, conversation } = readChanges(route.params, typed, withNewTag());
      await context.client.editLivechat(visitor, conversation);
      AppEventEmitter.emit('Toast', { message: i18n.t('Saved') });
      if (isAwaited()) navigation.goBack();
    } catch (error) {
      showFailure(error);
    } finally {
      // Runs after a failure too, so the form keeps what was typed and can be saved again.
      setSaving(false);
    }
  };

  // From "name" at index 0 it goes to "email" at index 1. After the last key `next` is undefined,
  // and the form is saved.
  const goOn = (key: string) => {
    const next = order[order.indexOf(key) + 1];
    if (next) inputs.current[next]?.focus();
    else void save();
  };

  // `??` rather than `||` matters here: a field emptied by the user holds "" and must stay empty
  // instead of falling back to the stored value.
  const renderField = ({ key, label, value = '', isFixed }: Field) => (
    <FormTextInput
      key={key}
      label={label}
      accessibilityLabel={label}
      value={typed[key] ?? value}
      editable={!isFixed}
      onChangeText={(text) => setTyped((last) => ({ ...last, [key]: text }))}
      onSubmitEditing={() => goOn(key)}
      submitBehavior="submit"
      inputRef={(input) => void (inputs.current[key] = input)}
      testID={`livechat-edit-view-${key}`}
    />
  );
  const heading = (text: string) => (
    <Text style={[sharedStyles.textSemibold, styles.heading, { color: titleText }]}>{text}</Text>
  );

  // Submitting the tags input with text adds the tag and keeps the focus there, ready for another;
  // submitting it blank moves on.
  return (
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={128} style={sharedStyles.container}>
      <ThemedStatusBar />
      <ScrollView
        style={{ backgroundColor }}
        contentContainerStyle={sharedStyles.containerScrollView}
        testID="livechat-edit-view"
        {...scrollPersistTaps}
      >
        {roomUser.username ? heading(roomUser.username) : null}
        {visitorFields.map(renderField)}
        {heading(i18n.t('Conversation'))}
        {renderField(topic)}
        <FormTextInput
          label={i18n.t('Tags')}
          accessibilityLabel={i18n.t('Tags')}
          value={newTag}
          onChangeText={setNewTag}
          onSubmitEditing={() => (newTag.trim() ? takeNewTag() : goOn('tags'))}
          submitBehavior="submit"
          iconRight="add"
          onIconRightPress={takeNewTag}
          inputRef={(input) => void (inputs.current.tags = input)}
          testID="livechat-edit-view-tags"
        />
        <View style={styles.tags}>
          <MultiSelectChips
            items={tags.map(toChip)}
            onSelect={({ label }) => setTags(tags.filter((tag) => tag !== label))}
          />
          <MultiSelectChips
            items={available.map(toChip)}
            icon="add"
            onSelect={({ label }) => setTags(addTag(tags, label))}
            style={styles.available}
          />
        </View>
        {roomFields.map(renderField)}
        <Button
          title={i18n.t('Save')}
          onPress={() => void save()}
          loading={isSaving}
          style={styles.save}
          testID="livechat-edit-view-save"
        />
      </ScrollView>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  heading: { fontSize: 16, marginTop: 20 },
  tags: { gap: 8, marginTop: 10 },
  available: { opacity: 0.6 },
  save: { marginTop: 24 },
});
