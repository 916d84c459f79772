// First: it lets modules be loaded while the app runs, and the device's language may be one of them.
import 'expo';
import 'react-native-gesture-handler';
import { AppRegistry, Platform } from 'react-native';

import { isShareWindow } from './platform/shareWindow';
import { quietConsole } from './shell/quietConsole';

/** The name under which the native projects start the app. */
const COMPONENT_NAME = 'ZentrelRN';
/** The same for the window in which other apps share with this one. */
const SHARE_WINDOW_NAME = 'halvoraShare';

if (!__DEV__) quietConsole();

if (Platform.OS === 'web') {
  // It starts the database's engine, which the first rooms wait for. The rest of the app is read meanwhile.
  require('./platform/sqlite/driver');
} else {
  // Phones run a module at its first use. These act by themselves: they note errors, hold the splash and load the words.
  require('./lib/log');
  require('./platform/system');
  require('./i18n');
}

AppRegistry.registerComponent(COMPONENT_NAME, () => {
  // Before the first screen mounts, and so before anything is dispatched.
  require('./shell/start');
  return require('./shell/RootApp').RootApp;
});
AppRegistry.registerComponent(SHARE_WINDOW_NAME, () => require('./share').ShareWindow);

if (Platform.OS === 'web') {
  AppRegistry.runApplication(isShareWindow() ? SHARE_WINDOW_NAME : COMPONENT_NAME, {
    rootTag: document.getElementById('root'),
  });
  // Only its own address is its business. Without it, other apps find nothing to share with.
  navigator.serviceWorker?.register('/share-worker.js', { scope: '/share' }).catch(() => {});
}
