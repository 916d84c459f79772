/*
 * Lists the browsers that links can open in and stores the one picked under a single preference
 * key. On mount two independent reads begin: which installable browsers are there, and what was
 * stored before. The first lengthens the list and the second marks a row, so they may finish in
 * either order. A press writes first and moves the mark afterwards.
 */
import { useEffect, useState } from 'react';
import { FlatList } from 'react-native';

import { events, logError, logEvent } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { DEFAULT_BROWSER_KEY } from '@/lib/storageKeys';
import { device } from '@/platform/device';
import { links } from '@/platform/links';
import * as List from '@/ui/List';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/** `value` is what is stored; the system's own browser needs nothing. */
type Browser = { title: string; value: string | null };

const ALWAYS: Browser[] = [
  { title: 'In_app', value: 'inApp' },
  { title: device.isIOS ? 'Safari' : 'Browser', value: null },
];
/**
 * Each value serves twice: findInstalled asks whether it can be opened, and choose stores the same
 * string.
 */
const INSTALLABLE = [
  { title: 'Chrome', value: 'googlechrome:' },
  { title: 'Firefox', value: 'firefox:' },
  { title: 'Brave', value: 'brave:' },
];

async function findInstalled(): Promise<Browser[]> {
  // Elsewhere the list stays with the two entries of ALWAYS.
  if (!device.isIOS) return [];
  const answers = await Promise.all(INSTALLABLE.map(({ value }) => links.canOpen(value)));
  // Promise.all keeps the order of its input, so an answer belongs to the browser at the same
  // index: [true, false, true] leaves Chrome and Brave.
  return INSTALLABLE.filter((_browser, index) => answers[index]);
}

/** Chooses where links open on this device. */
export function DefaultBrowserView() {
  const [installed, setInstalled] = useState<Browser[]>([]);
  /** Undefined until it has been read. */
  const [current, setCurrent] = useState<Browser['value']>();

  useEffect(() => {
    void findInstalled().then(setInstalled);
    void PreferenceStore.getStringAsync(DEFAULT_BROWSER_KEY).then(setCurrent);
  }, []);

  const choose = async (value: Browser['value']) => {
    logEvent(events.DB_CHANGE_DEFAULT_BROWSER, { browser: value ?? 'systemDefault:' });
    try {
      await PreferenceStore.setStringAsync(DEFAULT_BROWSER_KEY, value);
      // Not reached if the write throws, so the mark then stays where it was.
      setCurrent(value);
    } catch (error) {
      logEvent(events.DB_CHANGE_DEFAULT_BROWSER_F);
      logError(error);
    }
  };

  // Until the stored value is read no row is checked: undefined is not strictly equal to the null
  // of the system's browser.
  return (
    <ThemedSafeAreaView testID="default-browser-view">
      <ThemedStatusBar />
      <FlatList
        data={[...ALWAYS, ...installed]}
        keyExtractor={({ title }) => title}
        renderItem={({ item: { title, value } }) => (
          <List.Item
            title={title}
            onPress={() => choose(value)}
            choice={{ role: 'radio', checked: value === current }}
            testID={`default-browser-view-${title}`}
          />
        )}
        ItemSeparatorComponent={List.Separator}
        ListHeaderComponent={
          <>
            <List.Header title="Choose_where_you_want_links_be_opened" />
            <List.Separator />
          </>
        }
        ListFooterComponent={List.Separator}
        contentContainerStyle={List.styles.contentContainerStyleFlatList}
      />
    </ThemedSafeAreaView>
  );
}
