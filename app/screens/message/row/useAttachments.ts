import { useMemo, useSyncExternalStore } from 'react';

import type { Attachment } from '@/database';
import { getContext } from '@/sync/context';
import { followAttachments } from '@/sync/messages';

import type { RowMessage } from '../MessageContext';

/** What hangs on a message. It is drawn anew when what the message quotes is found, changes or goes. */
export function useAttachments({ attachments, subscription }: RowMessage): Attachment[] | undefined {
  const followed = useMemo(
    () => followAttachments(getContext(), { attachments, subscription }),
    [attachments, subscription],
  );
  return useSyncExternalStore(followed.subscribe, followed.read);
}
