import type { StackNavigationOptions } from '@react-navigation/stack';
import { useEffect, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { LEGAL_PAGES } from '@/platform/buildSettings';
import { openLink } from '@/navigation/openLink';
import type { ScreenProps } from '@/navigation/types';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { askPermission } from './askPermission';
import { FormHeading } from './FormHeading';
import { LegalButton } from './LegalButton';
import { OtherLogins } from './OtherLogins';
import { useCarrierLogin } from './useCarrierLogin';

export const loginOptions: StackNavigationOptions = {
  title: '用户登录',
  headerTitleAlign: 'center',
  headerLeft: () => null,
  headerRight: () => <LegalButton testID="register-view-more" />,
};

const STORAGE_CHECK_DELAY = 500;
const STORAGE = {
  unavailable: '您的设备不支持APP读写手机储存权限',
  refused: '您已经拒绝授权，一键登录功能及图片文件访问受限',
  blocked: '您已经禁用APP读写手机储存权限,一键登录功能及图片文件访问受限',
};

/** Login with the phone's own number, and the ways to the other logins. */
export function LoginView({ navigation }: ScreenProps<'LoginView'>) {
  const { isRunning, start } = useCarrierLogin();
  const [isChecked, setIsChecked] = useState(true);

  useEffect(() => {
    const ask = () => askPermission('WRITE_EXTERNAL_STORAGE', STORAGE).catch(logError);
    const timer = setTimeout(ask, STORAGE_CHECK_DELAY);
    return () => clearTimeout(timer);
  }, []);

  const logIn = () => {
    if (isChecked) void start();
    else showErrorAlert('请先阅读并同意我们的《用户协议》及《隐私政策》', i18n.t('Oops'));
  };
  const open = (route: 'SMSLoginView' | 'PasswordLoginView') => () => {
    if (!isRunning) navigation.navigate(route);
  };

  return (
    <FormScreenContainer testID="login-view">
      <FormContainerInner>
        <View style={styles.content}>
          <FormHeading title="Halvora" />
          <Button
            title="本机号码一键登录"
            onPress={logIn}
            loading={isRunning}
            testID="register-view-submit"
            style={styles.button}
          />
          <Agreement isChecked={isChecked} onChange={setIsChecked} />
          <OtherLogins
            links={[
              { title: '手机短信登录', onPress: open('SMSLoginView') },
              { title: 'Halvora号登录', onPress: open('PasswordLoginView') },
            ]}
          />
        </View>
      </FormContainerInner>
    </FormScreenContainer>
  );
}

function Agreement({ isChecked, onChange }: { isChecked: boolean; onChange: (isChecked: boolean) => void }) {
  const { bodyText, tintColor } = useColors();
  const link = (title: string, url: string) => (
    <Text accessibilityRole="link" onPress={() => openLink(url)} style={{ color: tintColor }}>
      {title}
    </Text>
  );
  return (
    <View style={styles.row}>
      <Touchable
        accessibilityRole="checkbox"
        accessibilityState={{ checked: isChecked }}
        accessibilityLabel="我已阅读并同意《用户协议》和《隐私政策》"
        onPress={() => onChange(!isChecked)}
        style={styles.checkbox}
        testID="login-view-agreement"
      >
        <Image
          source={
            isChecked
              ? require('@/static/images/checkbox_seleted.png')
              : require('@/static/images/checkbox_unseleted.png')
          }
          style={styles.tick}
          fadeDuration={0}
        />
      </Touchable>
      <Text style={[sharedStyles.textBold, styles.agreement, { color: bodyText }]}>
        我已阅读并同意{link('《用户协议》', LEGAL_PAGES.agreement)}和
        {link('《隐私政策》', LEGAL_PAGES.privacy)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', paddingTop: 28 },
  button: { width: '100%', marginTop: 42, marginBottom: 10 },
  row: { flexDirection: 'row', alignItems: 'center' },
  // The tick is small, the finger isn't.
  checkbox: { width: 44, height: 44, marginStart: -14, alignItems: 'center', justifyContent: 'center' },
  tick: { width: 17, height: 17 },
  agreement: { fontSize: 12, lineHeight: 44, marginStart: -8 },
});
