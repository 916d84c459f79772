import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { canUploadFile } from '@/lib/canUploadFile';
import type { KeptFile } from '@/platform/files.types';

import type { ShareAttachment } from './types';

type Limits = { allowList?: string; maxSize?: number; pictureLimit?: number };

export type FilesOwner = {
  /** The user has taken a file out. */
  onRemove(path: string): void;
  /** The screen has closed, and a file was neither sent nor taken out. */
  onLeft?(path: string): void;
};

/** The files to be sent and the one in view. */
export function useShareFiles(
  given: KeptFile[],
  { allowList, maxSize, pictureLimit = Infinity }: Limits,
  owner: FilesOwner,
) {
  const [attachments, setAttachments] = useState<ShareAttachment[]>(() =>
    given.map((file) => ({
      ...file,
      refusal: canUploadFile(file, allowList, maxSize).error,
      isTooLargeToDraw: file.size >= pictureLimit,
    })),
  );
  const [selected, select] = useState(attachments[0]!);

  const left = useRef(new Set(given.map(({ path }) => path)));
  const abandon = useEffectEvent(() => left.current.forEach((path) => owner.onLeft?.(path)));
  useEffect(() => () => abandon(), []);

  return {
    attachments,
    selected,
    select,
    remove(file: ShareAttachment) {
      const index = attachments.indexOf(file);
      const next = file === selected ? (attachments[index + 1] ?? attachments[index - 1]!) : selected;
      setAttachments(attachments.filter((other) => other !== file));
      select(next);
      left.current.delete(file.path);
      owner.onRemove(file.path);
    },
    /** Hands out what the server takes. */
    take(): KeptFile[] {
      const taken = attachments.filter(({ path, refusal }) => !refusal && left.current.delete(path));
      return taken.map(({ refusal: _, isTooLargeToDraw: __, ...file }) => file);
    },
  };
}
