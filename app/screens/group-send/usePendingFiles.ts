import { useEffect, useRef, useState } from 'react';

import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import { useFindRefusal } from '@/screens/room/composer/attachments/useUploadCheck';
import type { ShareAttachment } from '@/screens/share/types';

/** `description` is the length of a recording. */
export type PendingFile = ShareAttachment & { description?: string };

const forget = (path: string) => files.remove(path).catch(logError);

/** The files that wait to be sent. They are kept, also those that were sent, for as long as the screen shows them. */
export function usePendingFiles() {
  const [attachments, setAttachments] = useState<PendingFile[]>([]);
  const findRefusal = useFindRefusal();
  // A second press, or a choice that took its time, must not meet the files of before.
  const now = useRef({ pending: attachments, kept: new Set<string>(), isClosed: false });

  useEffect(() => {
    const last = now.current;
    return () => {
      last.isClosed = true;
      last.kept.forEach(forget);
    };
  }, []);

  const setPending = (pending: PendingFile[]) => {
    now.current.pending = pending;
    setAttachments(pending);
  };
  const drop = (dropped: PendingFile[]) =>
    dropped.forEach(({ path }) => {
      now.current.kept.delete(path);
      void forget(path);
    });

  return {
    attachments,
    /** Takes new files in the place of those that still wait. */
    receive(picked: PendingFile[]) {
      if (now.current.isClosed) {
        drop(picked);
        return;
      }
      picked.forEach(({ path }) => now.current.kept.add(path));
      drop(now.current.pending);
      setPending(picked.map((file) => ({ ...file, refusal: findRefusal(file) })));
    },
    remove(file: PendingFile) {
      drop([file]);
      setPending(now.current.pending.filter(({ path }) => path !== file.path));
    },
    /** Hands out the files to be sent. */
    take(): PendingFile[] {
      const { pending } = now.current;
      setPending([]);
      return pending;
    },
  };
}
