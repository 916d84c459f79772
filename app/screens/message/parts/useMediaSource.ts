import { useCallback, useMemo, useState } from 'react';

import { files } from '@/platform/files';

import { downloadMedia, type Place } from './mediaFile';
import { pictureSource } from './pictureSource';

type Status = 'shown' | 'failed' | /** It is here, but this device can't show it. */ 'unreadable';

/**
 * Where to show a picture or video from. What fails at its address is downloaded and shown from here: only then is it known
 * whether it didn't come or is of a kind that nothing here can show.
 */
export function useMediaSource(url: string, { user: { id, token }, baseUrl }: Place) {
  const [status, setStatus] = useState<Status>('shown');
  const [path, setPath] = useState<string>();
  const [round, setRound] = useState(0);
  const place = useMemo(() => ({ user: { id, token }, baseUrl }), [id, token, baseUrl]);
  const source = useMemo(
    () => (path === undefined ? pictureSource(url, place) : { uri: files.uri(path) }),
    [path, url, place],
  );
  const onError = () => {
    if (path !== undefined) setStatus('unreadable');
    else downloadMedia(url, place).then(setPath, () => setStatus('failed'));
  };
  const loadAgain = useCallback(() => {
    setStatus('shown');
    setPath(undefined);
    setRound((count) => count + 1);
  }, []);
  return { status, isHere: path !== undefined, source, onError, loadAgain, key: `${round} ${path}` };
}
