import { useState } from 'react';
import { View } from 'react-native';

import i18n from '@/i18n';
import { createSearch } from '@/lib/searchText';

import { Button } from '../Button';
import { FormTextInput } from '../FormTextInput';
import { ChoiceSheet, useChoiceSheet } from './ChoiceSheet';
import { MultiSelectChips } from './MultiSelectChips';
import { type FieldProps, InputText, MultiSelectInput } from './MultiSelectInput';
import { MultiSelectItems } from './MultiSelectItems';
import type { Choice } from './types';

type Props = FieldProps & {
  options: Choice[];
  /** The chosen value, or the list of them with `multiselect`. */
  value?: unknown;
  onChange: (value: unknown) => void;
  multiselect?: boolean;
  /** Shows what is chosen as chips that can be taken away. */
  inForm?: boolean;
  placeholder?: string;
  /** Finds the options for a text; otherwise the given ones are filtered. */
  onSearch?: (text: string) => void;
  /** Why nothing could be looked for. */
  failure?: string;
  onClose?: () => void;
};

/** A choice of one or several from a list that can be searched. */
export function MultiSelect({
  options,
  value,
  onChange,
  multiselect = false,
  inForm = false,
  placeholder = 'Search',
  onSearch,
  failure,
  onClose,
  ...field
}: Props) {
  const [search, setSearch] = useState('');
  // A search may have replaced the options that were chosen before.
  const [earlier, setEarlier] = useState<Choice[]>([]);
  const { isShown, open, sheet } = useChoiceSheet(onClose);

  const selected = multiselect ? (Array.isArray(value) ? value : []) : [value];
  const known = [
    ...options,
    ...earlier.filter((old) => !options.some((option) => option.value === old.value)),
  ];
  const chosen = known.filter((option) => selected.includes(option.value));
  const isFound = createSearch(search);
  const shown = onSearch ? options : options.filter(({ label }) => isFound(label));

  const toggle = (item: Choice) => {
    if (!multiselect) {
      // A chip's press takes the choice back.
      return onChange(item.value === value ? null : item.value);
    }
    const isChosen = selected.includes(item.value);
    onChange(isChosen ? selected.filter((other) => other !== item.value) : [...selected, item.value]);
  };
  const choose = (item: Choice) => {
    setEarlier([...chosen, item]);
    if (multiselect) return toggle(item);
    sheet.onClose();
    onChange(item.value);
  };
  const openSheet = () => {
    setSearch('');
    open();
  };

  return (
    <>
      {multiselect && !inForm ? (
        <Button
          title={`${selected.length} selecteds`}
          loading={field.loading}
          onPress={openSheet}
          style={{ marginBottom: 0 }}
          onLongPress={field.onLongPress}
          testID={field.testID}
        />
      ) : (
        <MultiSelectInput
          {...field}
          onPress={openSheet}
          placeholder={chosen.length ? undefined : placeholder}
        >
          {inForm ? (
            <MultiSelectChips items={chosen} onSelect={toggle} />
          ) : (
            <InputText>{chosen[0]?.label ?? ''}</InputText>
          )}
        </MultiSelectInput>
      )}
      {isShown && (
        <ChoiceSheet {...sheet}>
          <View style={{ paddingHorizontal: 16, paddingBottom: 10 }}>
            <FormTextInput
              testID="multi-select-search"
              placeholder={i18n.t('Search')}
              onChangeText={onSearch ?? setSearch}
            />
          </View>
          <MultiSelectItems failure={failure} items={shown} selected={selected} onSelect={choose} />
        </ChoiceSheet>
      )}
    </>
  );
}
