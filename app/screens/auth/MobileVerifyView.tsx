import { CommonActions } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { Keyboard, type TextInput } from 'react-native';

import i18n from '@/i18n';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { useAppSelector } from '@/store';
import { getContext, isCurrent } from '@/sync/context';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';

import { FormHeading } from './FormHeading';
import { formStyles } from './formStyles';
import { isMobile } from './isMobile';
import { MobileField } from './MobileField';
import { SmsCodeField } from './SmsCodeField';

/** Has the user prove that a mobile number is theirs, then opens the route that the caller named. */
export function MobileVerifyView({ navigation, route }: ScreenProps<'MobileVerifyView'>) {
  const isAskingForCode = useAppSelector((state) => state.verifyCode.isFetching);
  const [mobile, setMobile] = useState('');
  const [code, setCode] = useState('');
  const [isVerifying, setIsVerifying] = useState(false);
  const [attempts, setAttempts] = useState(0);
  const codeRef = useRef<TextInput>(null);
  const isValid = isMobile(mobile) && code.trim() !== '';

  const verify = async () => {
    if (!isValid || isVerifying) return;
    setIsVerifying(true);
    Keyboard.dismiss();
    try {
      const context = getContext();
      if (!context) throw new Error('No server to check the code');
      await context.client.verifyCode(mobile, code);
      // Of the number that was asked about, whatever the field holds by now.
      if (isCurrent(context) && navigation.isFocused())
        navigation.dispatch(CommonActions.navigate(route.params.next, { mobile }));
    } catch (error) {
      showFailure(error);
    }
    setIsVerifying(false);
    setAttempts(attempts + 1);
  };

  return (
    <FormScreenContainer testID="mobile-verify-view">
      <FormContainerInner>
        <FormHeading title={i18n.t('Verify_title')} />
        <MobileField
          value={mobile}
          onChangeText={setMobile}
          onSubmitEditing={() => codeRef.current?.focus()}
          testID="mobile-verify-mobile"
        />
        <SmsCodeField
          // After an attempt another code can be asked for at once.
          key={attempts}
          mobile={mobile}
          countsAtOnce
          inputRef={codeRef}
          value={code}
          onChangeText={setCode}
          onSubmitEditing={verify}
        />
        <Button
          title={i18n.t('Next')}
          onPress={verify}
          loading={isVerifying || isAskingForCode}
          disabled={!isValid}
          style={formStyles.submit}
          testID="register-view-submit"
        />
      </FormContainerInner>
    </FormScreenContainer>
  );
}
