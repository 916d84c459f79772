import { useNavigation } from '@react-navigation/native';
import { useLayoutEffect, useState } from 'react';

import i18n from '@/i18n';
import { openLink } from '@/navigation/openLink';
import { WEB_APP_ORIGIN } from '@/platform/buildSettings';
import { WebApp } from '@/platform/webApp';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { isInFront } from './isInFront';
import { type Answers, answerPage } from './pageMessages';
import { usePageUser } from './usePageUser';

type Props = {
  /** The part of the address behind "#"; without it, the start page. */
  page?: string;
  title: string;
  /** What the page is told besides the user. */
  details?: { uuid: string };
  /** The page brings its own way back, and needs no header once it is there. */
  isBare?: boolean;
  /** What takes the user to another screen. A page that asks for it late, when they are elsewhere, asks in vain. */
  moves: Answers;
  answers?: Answers;
  testID: string;
};

/** A screen filled by a page of the operator's web application. */
export function WebAppPage({ page, title, details, isBare = false, moves, answers, testID }: Props) {
  const user = usePageUser();
  const navigation = useNavigation();
  const [state, setState] = useState<'loading' | 'own' | 'strange' | 'failed'>('loading');
  const address = `${WEB_APP_ORIGIN}/index.html`;
  const hasHeader = !isBare || state !== 'own';

  useLayoutEffect(() => {
    if (isBare) navigation.setOptions({ headerShown: hasHeader });
  }, [navigation, isBare, hasHeader]);

  return (
    <ThemedSafeAreaView testID={testID} vertical={hasHeader}>
      <ThemedStatusBar />
      {state === 'failed' ? (
        <Notice
          icon="warning"
          title={i18n.t('Network_failed')}
          action={i18n.t('Try_again')}
          onPress={() => setState('loading')}
        />
      ) : (
        <WebApp
          url={page ? `${address}#${page}` : address}
          title={title}
          storing={{ begun: i18n.t('Downloading'), denied: i18n.t('Write_External_Permission_Message') }}
          isInFront={() => isInFront(navigation)}
          onLoad={(post, isOwn) => {
            // A page that failed has been "loaded" too.
            setState((current) => (current === 'failed' ? current : isOwn ? 'own' : 'strange'));
            post?.(JSON.stringify({ ...user, ...details }));
          }}
          onMessage={(text, post) => {
            setState('own');
            answerPage({ ...answers, ...(isInFront(navigation) && moves) }, text, post);
          }}
          onFile={(url) => {
            if (isInFront(navigation)) void openLink(url);
          }}
          onFailure={() => setState('failed')}
        />
      )}
      {state === 'loading' && <LoadingIndicator absolute size="large" />}
    </ThemedSafeAreaView>
  );
}
