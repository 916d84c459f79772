import 'react-native-gesture-handler';
import { AppRegistry, Platform } from 'react-native';

import { quietConsole } from './shell/quietConsole';

/** The name under which the native projects start the app. */
const COMPONENT_NAME = 'ZentrelRN';

if (!__DEV__) quietConsole();

AppRegistry.registerComponent(COMPONENT_NAME, () => require('./shell/RootApp').RootApp);

if (Platform.OS === 'web') {
  AppRegistry.runApplication(COMPONENT_NAME, { rootTag: document.getElementById('root') });
}
