// First: it lets modules be loaded while the app runs, and the device's language may be one of them.
import 'expo';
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
