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
  const kept = useRef({ paths: new Set<string>(), isClosed: false });

  useEffect(() => {
    const all = kept.current;
    return () => {
      all.isClosed = true;
      all.paths.forEach(forget);
    };
  }, []);

  const remove = (paths: string[]) =>
    paths.forEach((path) => {
      kept.current.paths.delete(path);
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
        received.forEach(({ path }) => kept.current.paths.add(path));
        if (kept.current.isClosed) remove(received.map(({ path }) => path));
        else {
          remove(attachments.map(({ path }) => path));
          setAttachments(received);
        }
      } catch (error) {
        showFailure(error);
      }
    },
    remove({ path }: { path: string }) {
      remove([path]);
      setAttachments(attachments.filter((file) => file.path !== path));
    },
    /** Hands out the files to be sent. */
    take(): PendingFile[] {
      setAttachments([]);
      return attachments;
    },
  };
}
