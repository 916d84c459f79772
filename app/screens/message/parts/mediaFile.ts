import { useCallback, useEffect, useState } from 'react';

import { formatAttachmentUrl } from '@/client/credentials';
import { mediaCache } from '@/platform/mediaCache';
import { useOnceConnected } from '@/screens/shared/useOnceConnected';

import { type MessageContextValue, useMessageContext } from '../MessageContext';
import { pictureSource } from './pictureSource';

export type Place = Pick<MessageContextValue, 'user' | 'baseUrl'>;

/** What a file is kept by: its address without anybody's login. */
const findKey = (url: string, baseUrl: string) => formatAttachmentUrl(url, undefined, undefined, baseUrl);

/** Downloads an attachment's file once and answers its path, for `files.uri`. */
export function downloadMedia(url: string, place: Place): Promise<string> {
  const { uri, headers = {} } = pictureSource(url, place);
  return mediaCache.download(findKey(url, place.baseUrl), headers, { from: uri });
}

export type MediaFile =
  { status: 'absent' | 'loading' | 'failed'; path?: undefined } | { status: 'ready'; path: string };

type Options = {
  /** Downloads it at once, not only when asked to. */
  isEager?: boolean;
  /** A download that the user asked for has failed. */
  onFailure?: (error: unknown) => void;
};

/** The file behind an attachment, as far as it is on this device. The address stays the same for a component's life. */
export function useMediaFile(url: string, { isEager = false, onFailure }: Options = {}) {
  const { user, baseUrl } = useMessageContext();
  const [file, setFile] = useState<MediaFile>({ status: isEager ? 'loading' : 'absent' });
  const { id, token } = user;
  const [round, setRound] = useState(0);
  const loadAgain = useCallback(() => {
    setFile({ status: 'loading' });
    setRound((count) => count + 1);
  }, []);
  useOnceConnected(isEager && file.status === 'failed', loadAgain);

  useEffect(() => {
    let isShown = true;
    const search = isEager
      ? downloadMedia(url, { user: { id, token }, baseUrl })
      : mediaCache.find(findKey(url, baseUrl));
    search.then(
      (path) => isShown && path && setFile({ status: 'ready', path }),
      () => isShown && isEager && setFile({ status: 'failed' }),
    );
    return () => {
      isShown = false;
    };
  }, [url, id, token, baseUrl, isEager, round]);

  const download = async () => {
    if (file.status === 'loading') return;
    setFile({ status: 'loading' });
    try {
      setFile({ status: 'ready', path: await downloadMedia(url, { user, baseUrl }) });
    } catch (error) {
      setFile({ status: 'failed' });
      onFailure?.(error);
    }
  };

  return { file, download };
}
