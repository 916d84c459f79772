import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';

import { ExtensionWindow } from '@/platform/extensionWindow';
import type { GivenItems } from '@/platform/shareBridge.types';
import { system } from '@/platform/system';
import { lazyPart } from '@/ui/lazyPart';

// Its code is loaded with the window: whoever only opens the app in a browser does without.
const Window = lazyPart(async () => {
  try {
    return (await import('./ShareExtensionRoot')).ShareExtensionRoot;
  } catch (error) {
    // Another try is offered behind it.
    system.hideSplash();
    throw error;
  }
});

export const ShareWindow = (given: GivenItems) => (
  <SafeAreaProvider initialMetrics={initialWindowMetrics}>
    <ExtensionWindow>
      <Window {...given} />
    </ExtensionWindow>
  </SafeAreaProvider>
);
