/*
 * Lets one option be chosen in a sheet that closes on the pick. `value` stays with the owner: the
 * field shows the option that matches it, and a different pick goes out through `onChange`.
 */
import { ChoiceSheet, useChoiceSheet } from './ChoiceSheet';
import { type FieldProps, InputText, MultiSelectInput } from './MultiSelectInput';
import { MultiSelectItems } from './MultiSelectItems';
import type { Choice } from './types';

type Props = FieldProps & {
  options: Choice[];
  value?: unknown;
  /** With one, the choice can be taken back: its value is then null. */
  placeholder?: string;
  onChange: (value: unknown) => void;
};

/** One choice from a short list. */
export function Select({ options, value, placeholder, onChange, ...field }: Props) {
  const { isShown, open, sheet } = useChoiceSheet();
  const chosen = options.find((option) => option.value === value);
  // The placeholder becomes a first row with the value null, which is marked while nothing is
  // chosen.
  const items = placeholder ? [{ label: placeholder, value: null }, ...options] : options;

  const choose = (item: Choice) => {
    sheet.onClose();
    // With 'a' chosen, picking 'a' again reports nothing and the placeholder row reports null;
    // with nothing chosen, that row reports nothing.
    if (item.value !== (chosen?.value ?? null)) onChange(item.value);
  };

  return (
    <>
      <MultiSelectInput {...field} onPress={open} placeholder={chosen ? undefined : placeholder}>
        {chosen && <InputText>{chosen.label}</InputText>}
      </MultiSelectInput>
      {isShown && (
        <ChoiceSheet {...sheet}>
          <MultiSelectItems items={items} selected={[chosen?.value ?? null]} onSelect={choose} />
        </ChoiceSheet>
      )}
    </>
  );
}
