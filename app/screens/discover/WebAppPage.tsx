import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';

import i18n from '@/i18n';
import { WEB_APP_ORIGIN } from '@/platform/buildSettings';
import { WebApp } from '@/platform/webApp';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { type Answers, answerPage } from './pageMessages';
import { usePageUser } from './usePageUser';

type Props = {
  /** The part of the address behind "#"; without it, the start page. */
  page?: string;
  title: string;
  /** What the page is told besides the user. */
  details?: { uuid: string };
  /** Keeps clear of the status bar too, where no header does. */
  isBare?: boolean;
  takesBack?: boolean;
  answers: Answers;
  testID: string;
};

/** A screen filled by a page of the operator's web application. */
export function WebAppPage({ page, title, details, isBare, takesBack = false, answers, testID }: Props) {
  const user = usePageUser();
  const isFocused = useIsFocused();
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const address = `${WEB_APP_ORIGIN}/index.html`;

  return (
    <ThemedSafeAreaView testID={testID} vertical={!isBare}>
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
          takesBack={takesBack && isFocused}
          onLoad={(post) => {
            // A page that failed has been "loaded" too.
            setState((current) => (current === 'loading' ? 'shown' : current));
            post(JSON.stringify({ ...user, ...details }));
          }}
          onMessage={(text, post) => answerPage(answers, text, post)}
          onFailure={() => setState('failed')}
        />
      )}
      {state === 'loading' && <LoadingIndicator absolute size="large" />}
    </ThemedSafeAreaView>
  );
}
