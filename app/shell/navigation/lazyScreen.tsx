/*
 * Wraps a loader in a component that shows a spinner, then the fetched screen, or a retry button
 * if the fetch fails. The component and its promise are kept outside React, so every mount and
 * `preload` share one fetch.
 */
import { type ComponentType, useEffect, useState } from 'react';

import { logError } from '@/lib/log';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { TryAgain } from '@/ui/TryAgain';

/** A screen whose code is fetched when it is first opened, or ahead of that by `preload`. */
export function lazyScreen(load: () => Promise<unknown>) {
  let Screen: ComponentType<object> | undefined;
  let loading: Promise<void> | undefined;

  const preload = () =>
    (loading ??= load().then(
      (loaded) => {
        Screen = loaded as typeof Screen;
      },
      (error) => {
        // Forgets the failed promise; otherwise each retry would get the same rejection back.
        loading = undefined;
        throw error;
      },
    ));

  function LazyScreen(props: object) {
    // A screen preloaded in time starts as 'ready' and never shows the spinner. Going back to
    // 'loading' reruns the effect, which is how the retry works.
    const [state, setState] = useState<'loading' | 'failed' | 'ready'>(Screen ? 'ready' : 'loading');

    useEffect(() => {
      if (state !== 'loading') return;
      let isShown = true;
      preload().then(
        () => isShown && setState('ready'),
        (error) => {
          logError(error);
          if (isShown) setState('failed');
        },
      );
      return () => {
        isShown = false;
      };
    }, [state]);

    if (Screen && state === 'ready') return <Screen {...props} />;
    return (
      <ThemedSafeAreaView>
        {state === 'failed' ? (
          <TryAgain onPress={() => setState('loading')} testID="screen-retry" />
        ) : (
          <LoadingIndicator size="large" />
        )}
      </ThemedSafeAreaView>
    );
  }
  return Object.assign(LazyScreen, { preload });
}
