import { useCallback, useEffect, useMemo, useState } from 'react';
import { Platform } from 'react-native';

import { files } from '@/platform/files';
import { useOnceConnected } from '@/screens/shared/useOnceConnected';
import type { PictureSource } from '@/ui/Picture.types';

import { downloadMedia, type Place } from './mediaFile';
import { pictureSource } from './pictureSource';

type Status = 'shown' | 'failed' | /** It is here, but this device can't show it. */ 'unreadable';

/**
 * Where to show a picture or video from. What fails at its address is downloaded and shown from here: only then is it known
 * whether it didn't come or is of a kind that nothing here can show. A browser's player has a menu that copies its address, and
 * the login with it: there a video is downloaded first, and has no address until then.
 */
export function useMediaSource(
  url: string,
  { user: { id, token }, baseUrl }: Place,
  kind: 'picture' | 'video' = 'picture',
) {
  const [status, setStatus] = useState<Status>('shown');
  const [error, setError] = useState<unknown>();
  const [path, setPath] = useState<string>();
  const [round, setRound] = useState(0);
  const place = useMemo(() => ({ user: { id, token }, baseUrl }), [id, token, baseUrl]);
  const isDownloaded = Platform.OS === 'web' && kind === 'video';
  const source = useMemo<PictureSource>(() => {
    if (path !== undefined) return { uri: files.uri(path) };
    return isDownloaded ? {} : pictureSource(url, place);
  }, [path, isDownloaded, url, place]);
  const download = useCallback(() => {
    downloadMedia(url, place).then(setPath, (reason) => {
      setError(reason);
      setStatus('failed');
    });
  }, [url, place]);
  useEffect(() => {
    if (isDownloaded) download();
  }, [isDownloaded, download, round]);
  const onError = () => {
    if (path !== undefined) setStatus('unreadable');
    else download();
  };
  const loadAgain = useCallback(() => {
    setStatus('shown');
    setPath(undefined);
    setRound((count) => count + 1);
  }, []);
  useOnceConnected(status === 'failed', loadAgain, error);
  return { status, isHere: path !== undefined, source, onError, loadAgain, key: `${round} ${path}` };
}
