/*
 * Draws one element of a block with the widget for its type and connects it to the message or form
 * around it. Texts and pictures are only shown. The rest goes to `ControlView`, where `useControl`
 * supplies the value, the error and two ways to report a use: `choose` for widgets that show what
 * was chosen, `press` for buttons and overflow menus. The button, the date field and the selects
 * also pass a long press on to the message.
 */
import { StyleSheet, View } from 'react-native';

import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';
import { MultiSelect, Select } from '@/ui/MultiSelect';

import { useMessageContext } from '../MessageContext';
import { DateField } from './DateField';
import { type Place, useControl } from './KitContext';
import { KitImageView } from './KitImageView';
import { KitTextView } from './KitTextView';
import { Overflow } from './Overflow';
import type { KitControl, KitElement } from './readBlocks';

type Props<Element> = {
  element: Element;
  place: Place;
  /** What a screen reader calls a field. */
  label?: string;
};

/** One element of a block, ready to be used. */
export function ElementView({ element, ...props }: Props<KitElement>) {
  if (element.type === 'text') return <KitTextView item={element} place={props.place} />;
  if (element.type === 'image') return <KitImageView item={element} place={props.place} />;
  // The controls have a component of their own because their hooks need an action id and must not
  // come after an early return.
  return <ControlView element={element} {...props} />;
}

function ControlView({ element, place, label }: Props<KitControl>) {
  const { codeBackground, auxiliaryText } = useColors();
  const { onLongPress } = useMessageContext();
  const { value, error, isLoading, isInForm, choose, press } = useControl(element, place);
  // Not the same as `isInForm`, which tells that a form surrounds the blocks. A select in a
  // section of a form is in a form without being a field.
  const isField = place === 'field';
  const testID = `block-${element.actionId}`;

  switch (element.type) {
    // Sends the value that came with the button, since a button has no state of its own to report.
    case 'button':
      return (
        <Button
          type={element.isPrimary ? 'primary' : 'secondary'}
          // The plain look has the colour of what it mostly lies on here.
          backgroundColor={element.isPrimary ? undefined : codeBackground}
          title={element.text}
          loading={isLoading}
          onPress={() => press(element.value)}
          onLongPress={onLongPress}
          style={styles.button}
          testID={testID}
        />
      );
    case 'overflow':
      return <Overflow options={element.options} isLoading={isLoading} onChoose={press} testID={testID} />;
    // The value has no known type, so anything but a string or a number is shown as empty text.
    // Each change goes through `choose`, which makes the new text the value that is drawn next.
    case 'plainInput':
      return (
        <View style={styles.typed}>
          <FormTextInput
            value={typeof value === 'string' || typeof value === 'number' ? String(value) : ''}
            onChangeText={choose}
            placeholder={element.placeholder}
            accessibilityLabel={label || element.placeholder}
            multiline={element.isMultiline}
            inputStyle={[styles.input, element.isMultiline && styles.area]}
            error={{ error }}
            testID={testID}
          />
        </View>
      );
    // `inForm` takes `isField` here, so a date picker in a section stays a button even inside a
    // form.
    case 'datePicker':
      return (
        <DateField
          value={value}
          placeholder={element.placeholder}
          inForm={isField}
          hasError={Boolean(error)}
          isLoading={isLoading}
          accessibilityLabel={label}
          onChange={choose}
          onLongPress={onLongPress}
          testID={testID}
        />
      );
    // The remaining types are all selects and share these properties. `staticSelect` gets the
    // plain `Select`; the others get `MultiSelect`, which takes more than one value only for
    // `multiStaticSelect`.
    default: {
      const field = {
        options: element.options,
        placeholder: element.placeholder || undefined,
        value,
        onChange: choose,
        loading: isLoading,
        hasError: Boolean(error),
        accessibilityLabel: label || element.placeholder,
        onLongPress,
        // On the ground of a message, only its border shows where the field is.
        inputStyle: isInForm ? undefined : { backgroundColor: 'transparent', borderColor: auxiliaryText },
        testID,
      };
      if (element.type === 'staticSelect') return <Select {...field} />;
      return <MultiSelect {...field} inForm={isField} multiselect={element.type === 'multiStaticSelect'} />;
    }
  }
}

/**
 * `area` sets `textAlignVertical` because Android otherwise centres the text in a tall input.
 */
const styles = StyleSheet.create({
  // Takes back the distance that the field keeps by itself.
  typed: { marginTop: -10 },
  button: { minHeight: 44, marginBottom: 0 },
  input: { height: 48, fontSize: 16, borderRadius: 4 },
  area: { height: 130, paddingVertical: 12, textAlignVertical: 'top' },
});
