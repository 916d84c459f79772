import { useEffect, useRef, useState } from 'react';

import { canUploadFile } from '@/lib/canUploadFile';
import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import type { KeptFile } from '@/platform/files.types';

import type { ShareAttachment } from './types';

type UploadLimits = { allowList?: string; maxSize?: number };

const forget = (path: string) => files.remove(path).catch(logError);

/** The files to be sent and the one in view. What is not taken away to be sent is forgotten in the end. */
export function useShareFiles(given: KeptFile[], { allowList, maxSize }: UploadLimits) {
  const [attachments, setAttachments] = useState<ShareAttachment[]>(() =>
    given.map((file) => ({ ...file, refusal: canUploadFile(file, allowList, maxSize).error })),
  );
  const [selected, select] = useState(attachments[0]!);

  const left = useRef(new Set(given.map(({ path }) => path)));
  useEffect(() => {
    const paths = left.current;
    return () => paths.forEach(forget);
  }, []);

  return {
    attachments,
    selected,
    select,
    /** Answers the file that is in view then. */
    remove(file: ShareAttachment): ShareAttachment {
      const index = attachments.indexOf(file);
      const next = file === selected ? (attachments[index + 1] ?? attachments[index - 1]!) : selected;
      setAttachments(attachments.filter((other) => other !== file));
      select(next);
      left.current.delete(file.path);
      void forget(file.path);
      return next;
    },
    /** Hands out what the server takes. */
    take(): KeptFile[] {
      const taken = attachments.filter(({ path, refusal }) => !refusal && left.current.delete(path));
      return taken.map(({ refusal: _, ...file }) => file);
    },
  };
}
