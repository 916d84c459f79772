import { NavigationContext } from '@react-navigation/native';
import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { Provider } from 'react-redux';

import { store, watch } from '@/store';
import { addSettings } from '@/store/actions/settings';
import { setContext } from '@/sync/context';
import { loginFailureWatcher } from '@/sync/session/loginFailureWatcher';
import { verifyCodeWatcher } from '@/sync/session/verifyCodeWatcher';
import { DialogHost } from '@/ui/DialogHost';

type Client = Record<string, jest.Mock>;

/** A screen in front. */
const navigation = { isFocused: () => true, addListener: () => () => {} };

watch(verifyCodeWatcher);
watch(loginFailureWatcher);

/** Draws a login screen over the app's store and a client whose operations the test gives. */
export function renderScreen(element: ReactElement, client: Client = {}) {
  setContext({ server: 'https://chat.example.com', client, database: {} } as never);
  store.dispatch(addSettings({ Accounts_ShowFormLogin: true, Accounts_PasswordReset: true }));
  const dispatch = jest.spyOn(store, 'dispatch');
  render(
    <Provider store={store}>
      <NavigationContext.Provider value={navigation as never}>{element}</NavigationContext.Provider>
      <DialogHost />
    </Provider>,
  );
  return { store, dispatch };
}

export const type = (testID: string, text: string) => fireEvent.changeText(screen.getByTestId(testID), text);
export const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
export const answerDialog = () => fireEvent.press(screen.getByText('OK'));
