import { type ComponentType, Fragment, type ReactNode, useEffect, useState } from 'react';

import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { areReplaced } from '@/platform/pieces';
import { system } from '@/platform/system';

import { LoadingIndicator } from './LoadingIndicator';
import { TryAgain } from './TryAgain';

/**
 * A screen, or a part of one, whose code is fetched when it is first shown, or ahead of that by `preload`.
 * Until it is there, the frame surrounds what stands in its place.
 */
export function lazyPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Frame: ComponentType<{ children: ReactNode }> = Fragment,
) {
  let Part: ComponentType<Props> | undefined;
  let loading: Promise<void> | undefined;

  const preload = () =>
    (loading ??= load().then(
      (loaded) => {
        Part = loaded;
      },
      (error) => {
        loading = undefined;
        throw error;
      },
    ));

  function LazyPart(props: Props) {
    const [state, setState] = useState<'loading' | 'failed' | 'replaced' | 'ready'>(
      Part ? 'ready' : 'loading',
    );

    useEffect(() => {
      if (state !== 'loading') return;
      let isShown = true;
      preload().then(
        () => isShown && setState('ready'),
        async (error) => {
          logError(error);
          const isReplaced = await areReplaced();
          if (isShown) setState(isReplaced ? 'replaced' : 'failed');
        },
      );
      return () => {
        isShown = false;
      };
    }, [state]);

    if (Part && state === 'ready') return <Part {...props} />;
    return (
      <Frame>
        {state === 'failed' ? (
          <TryAgain onPress={() => setState('loading')} testID="screen-retry" />
        ) : state === 'replaced' ? (
          // Never by itself: there may be something half written beside it.
          <TryAgain
            hint={i18n.t('App_updated')}
            onPress={() => system.restartApp()}
            testID="screen-restart"
          />
        ) : (
          <LoadingIndicator size="large" />
        )}
      </Frame>
    );
  }
  return Object.assign(LazyPart, { preload });
}
