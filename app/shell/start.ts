import { logError, showErrors } from '@/lib/log';
import { beginApp } from '@/platform/onePage';
import { system } from '@/platform/system';
import { watch } from '@/store';
import { onDataLost } from '@/sync/session/personalData';
import { followToken } from '@/sync/session/registeredDevice';

import { removeLeftFiles } from '@/sync/uploads';

import { rootWatcher } from './watchers';

const ONCE_OPEN = 5000;

// Apart from the screens, which hot reload may run again: this must happen once, so a change below it loads the page anew.
watch(rootWatcher);
beginApp();
followToken();
// Caught errors are handed to the log, which else keeps them to itself.
if (__DEV__) showErrors((error) => console.warn(error));
// The first screens come first.
setTimeout(() => removeLeftFiles().catch(logError), ONCE_OPEN);
// Another page has logged out, or let somebody else in.
onDataLost(() => system.restartApp());
