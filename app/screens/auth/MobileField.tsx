import i18n from '@/i18n';
import { FormTextInput, type FormTextInputProps } from '@/ui/FormTextInput';

type Props = {
  value: string;
  onChangeText: (mobile: string) => void;
  onSubmitEditing: () => void;
  testID: string;
} & Pick<FormTextInputProps, 'placeholder' | 'iconLeft'>;

/** The field for a mobile number; the code sent there comes next. */
export function MobileField({ placeholder = i18n.t('Mobile'), ...props }: Props) {
  return (
    <FormTextInput
      label={i18n.t('Mobile')}
      placeholder={placeholder}
      submitBehavior="submit"
      keyboardType="phone-pad"
      textContentType="telephoneNumber"
      // Without the country code, which the number may not have here.
      autoComplete="tel-national"
      returnKeyType="next"
      {...props}
    />
  );
}
