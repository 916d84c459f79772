/*
 * Checks a number and its SMS code with the server, then passes the number on to the route named
 * in `route.params.next`. The screen doesn't know what that route does, so different flows can
 * share it. The code field's submit key and the button both go through `verify`, which sends
 * nothing while an entry is missing.
 */
import { CommonActions } from '@react-navigation/native';
import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { useAppSelector } from '@/store';
import { isCurrent } from '@/sync/context';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';

import { FormHeading } from './FormHeading';
import { formStyles } from './formStyles';
import { isMobile } from './isMobile';
import { MobileField } from './MobileField';
import { OtherServer } from './OtherServer';
import { SmsCodeField } from './SmsCodeField';
import { useSubmit } from './useSubmit';

/** Has the user prove that a mobile number is theirs, then opens the route that the caller named. */
export function MobileVerifyView({ navigation, route }: ScreenProps<'MobileVerifyView'>) {
  // Comes from the store and is separate from `isSending`; the button shows its loading state for
  // either.
  const isAskingForCode = useAppSelector((state) => state.verifyCode.isFetching);
  const [mobile, setMobile] = useState('');
  const [code, setCode] = useState('');
  const codeRef = useRef<TextInput>(null);
  // Decides only whether sending makes sense: a plausible number and a code that isn't blank.
  const isValid = isMobile(mobile) && code.trim() !== '';

  const { isSending, submit } = useSubmit(async (context) => {
    // A wrong code rejects here, so the navigation below is never reached. After a success the
    // server may have been changed or the screen left in the meantime; both checks must hold, or a
    // late answer would open the next step where nobody expects it.
    await context.client.verifyCode(mobile, code);
    // Of the number that was asked about, whatever the field holds by now.
    if (isCurrent(context) && navigation.isFocused())
      navigation.dispatch(CommonActions.navigate(route.params.next, { mobile }));
  });
  // Guards the keyboard's way in, which the button's `disabled` doesn't cover.
  const verify = () => {
    if (isValid) void submit();
  };

  return (
    <FormScreenContainer testID="mobile-verify-view">
      <FormContainerInner>
        <OtherServer />
        <FormHeading title={i18n.t('Verify_title')} space={30} />
        <MobileField
          iconLeft="mobile"
          value={mobile}
          onChangeText={setMobile}
          onSubmitEditing={() => codeRef.current?.focus()}
          testID="mobile-verify-mobile"
        />
        <SmsCodeField
          mobile={mobile}
          isTried={isSending}
          countsAtOnce
          iconLeft="code"
          inputRef={codeRef}
          value={code}
          onChangeText={setCode}
          onSubmitEditing={verify}
        />
        <Button
          title={i18n.t('Next')}
          onPress={verify}
          loading={isSending || isAskingForCode}
          disabled={!isValid}
          style={formStyles.submit}
          testID="register-view-submit"
        />
      </FormContainerInner>
    </FormScreenContainer>
  );
}
