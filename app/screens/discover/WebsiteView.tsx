import { useLayoutEffect, useState } from 'react';

import i18n from '@/i18n';
import { randomId } from '@/lib/randomString';
import type { ScreenProps } from '@/navigation/types';
import { avatarURL } from '@/screens/shared/avatarURL';
import { useAppSelector } from '@/store';
import { contactMember } from '@/sync/links/contactMember';

import { type Answers, readText } from './pageMessages';
import { usePageUser } from './usePageUser';
import { WebAppPage } from './WebAppPage';

export type WebsiteParams = {
  /** The part of the page's address behind "#". */
  page?: string;
  /** Without one the screen has no header, and the page brings its own way back. */
  title?: string;
};

/** One further page of the operator's web application. As `WebsiteView2` it stands among the user's own screens. */
export function WebsiteView({ navigation, route }: ScreenProps<'WebsiteView'>) {
  const user = usePageUser();
  const server = useAppSelector((state) => state.server.server);
  const [uuid] = useState(() => randomId());
  // Whoever returns to the screen names it without them.
  const [{ page = '/', title }] = useState<WebsiteParams>(route.params ?? {});

  useLayoutEffect(() => {
    if (title) navigation.setOptions({ title, headerTitleAlign: 'center' });
  }, [navigation, title]);

  const moves: Answers = {
    go: (message) =>
      navigation.push(route.name, { page: readText(message.page), title: readText(message.title) }),
    back: () => navigation.pop(),
    goRoom(message) {
      const username = readText(message.username);
      if (username) contactMember(username, route.name);
    },
  };
  const answers: Answers = {
    getUser: (_message, post) => post(JSON.stringify(user)),
    getAvatar({ payload }, post) {
      const { size } = Object(payload);
      const { username: text, avatarETag } = user;
      post(avatarURL({ server, text, avatarETag, size: Number.isFinite(size) ? size : undefined }));
    },
  };

  return (
    <WebAppPage
      page={page}
      title={title ?? i18n.t('Discover')}
      details={{ uuid }}
      isBare={!title}
      moves={moves}
      answers={answers}
      testID="web-view"
    />
  );
}
