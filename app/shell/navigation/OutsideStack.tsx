import { createStackNavigator } from '@react-navigation/stack';

import { ForgotPasswordView, forgotPasswordOptions } from '@/screens/auth/ForgotPasswordView';
import { LegalView, legalOptions } from '@/screens/auth/LegalView';
import { LoginView, loginOptions } from '@/screens/auth/LoginView';
import { NewServerView, newServerOptions } from '@/screens/auth/NewServerView';
import { OnboardingView } from '@/screens/auth/OnboardingView';
import { PasswordLoginView, passwordLoginOptions } from '@/screens/auth/PasswordLoginView';
import { SMSLoginView, smsLoginOptions } from '@/screens/auth/SMSLoginView';
import { useAppSelector } from '@/store';
import { ROOT_OUTSIDE } from '@/store/actions/app';

import { StackAnimation, useStackOptions } from './screenOptions';

const Stack = createStackNavigator();

/** The screens of a logged-out user. */
export function OutsideStack() {
  const options = useStackOptions(StackAnimation);
  const root = useAppSelector((state) => state.app.root);

  return (
    <Stack.Navigator screenOptions={options}>
      {root === ROOT_OUTSIDE ? (
        <Stack.Screen name="OnboardingView" component={OnboardingView} options={{ headerShown: false }} />
      ) : null}
      <Stack.Screen name="NewServerView" component={NewServerView} options={newServerOptions} />
      <Stack.Screen name="LoginView" component={LoginView} options={loginOptions} />
      <Stack.Screen name="SMSLoginView" component={SMSLoginView} options={smsLoginOptions} />
      <Stack.Screen name="PasswordLoginView" component={PasswordLoginView} options={passwordLoginOptions} />
      <Stack.Screen
        name="ForgotPasswordView"
        component={ForgotPasswordView}
        options={forgotPasswordOptions}
      />
      <Stack.Screen name="LegalView" component={LegalView} options={legalOptions} />
    </Stack.Navigator>
  );
}
