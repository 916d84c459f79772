import { beginApp } from '@/platform/onePage';
import { system } from '@/platform/system';
import { watch } from '@/store';
import { onDataLost } from '@/sync/session/personalData';

import { rootWatcher } from './watchers';

// Apart from the screens, which hot reload may run again: this must happen once, so a change below it loads the page anew.
watch(rootWatcher);
beginApp();
// Another page has logged out, or let somebody else in.
onDataLost(() => system.restartApp());
