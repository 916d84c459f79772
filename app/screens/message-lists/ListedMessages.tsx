import type { ReactElement } from 'react';

import type { MessageHost } from '@/screens/message/MessageHost';
import { MessageRow } from '@/screens/message/MessageRow';
import { PagedRows } from '@/screens/shared/PagedRows';
import type { PagesShown } from '@/screens/shared/usePages';

import type { Listed } from './kinds';

type Props = { pages: PagesShown<Listed>; host: MessageHost; empty: ReactElement };

/** Messages from anywhere in a room, each with its author and date. */
export function ListedMessages({ pages, host, empty }: Props) {
  return (
    <PagedRows
      pages={pages}
      renderItem={({ message }) => <MessageRow item={message} host={host} />}
      empty={empty}
    />
  );
}
