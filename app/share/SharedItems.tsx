import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';

import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import type { KeptFile } from '@/platform/files.types';
import { shareBridge } from '@/platform/shareBridge';
import type { SharedItems } from '@/platform/shareBridge.types';

import { makeTextSender } from './sending';

export type ShareWindow = {
  /** As the user has it by now; none of it is lost on the way to another room. */
  text: string;
  setText(text: string): void;
  /** It remembers what has failed, whichever room is chosen next. */
  sendText: ReturnType<typeof makeTextSender>;
  files: KeptFile[];
  /** By the files' paths. */
  captions: Map<string, string>;
  isRefused: boolean;
  /** No longer the window's: sent, or taken out. */
  drop(paths: string[]): void;
  /** Its room offers to send it again, also after the window has closed. */
  leaveToRoom(path: string): void;
  close(): void;
};

const Context = createContext<ShareWindow | undefined>(undefined);

export const useShareWindow = () => useContext(Context)!;

/** The last one first, each with its own line. */
const joinTexts = (texts: string[]) => texts.reduceRight((joined, text) => `${joined}${text}\n`, '');

/** What was handed to the window, for as long as it is open. */
export function SharedItemsProvider({ items, children }: { items: SharedItems; children: ReactNode }) {
  const [text, setText] = useState(() => joinTexts(items.texts));
  const [sendText] = useState(makeTextSender);
  const [kept, setKept] = useState(items.files);
  const [captions] = useState(() => new Map<string, string>());
  const [leftToRooms] = useState(() => new Set<string>());

  const shareWindow = useMemo<ShareWindow>(
    () => ({
      text,
      setText,
      sendText,
      files: kept,
      captions,
      isRefused: Boolean(items.isRefused),
      drop: (paths) => setKept((now) => now.filter(({ path }) => !paths.includes(path))),
      leaveToRoom: (path) => leftToRooms.add(path),
      close() {
        const unsent = kept.filter(({ path }) => !leftToRooms.has(path));
        void Promise.all(unsent.map(({ path }) => files.remove(path)))
          .catch(logError)
          .then(() => {
            shareBridge.release();
            shareBridge.close();
          });
      },
    }),
    [text, sendText, kept, captions, leftToRooms, items.isRefused],
  );
  return <Context.Provider value={shareWindow}>{children}</Context.Provider>;
}
