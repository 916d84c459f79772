import { useEffect, useRef, useState } from 'react';

import { logError } from '@/lib/log';
import { randomId } from '@/lib/randomString';
import { showFailure } from '@/lib/showFailure';
import { files } from '@/platform/files';
import type { KeptFile } from '@/platform/files.types';
import { useFindRefusal } from '@/screens/room/composer/attachments/useUploadCheck';
import type { ShareAttachment } from '@/screens/share/types';

/** `description` is the length of a recording. */
export type PendingFile = ShareAttachment & { description?: string };

const forget = (path: string) => files.remove(path).catch(logError);

/** Many strangers get the file: what it was called on this device is nobody's business. */
async function hideName<File extends KeptFile>(file: File): Promise<File> {
  const { path, type, width, height } = file;
  const renamed = await files.keep({ uri: files.uri(path), name: randomId(), type, width, height });
  await forget(path);
  return { ...file, ...renamed };
}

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
    async receive(picked: PendingFile[]) {
      try {
        const received = await Promise.all(
          picked.map((file) => {
            const refusal = findRefusal(file);
            return refusal ? { ...file, refusal } : hideName(file);
          }),
        );
        if (now.current.isClosed) {
          drop(received);
          return;
        }
        received.forEach(({ path }) => now.current.kept.add(path));
        drop(now.current.pending);
        setPending(received);
      } catch (error) {
        showFailure(error);
      }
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
