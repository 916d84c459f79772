import { useEffect, useEffectEvent } from 'react';

import { logError } from '@/lib/log';
import type { KeptFile } from '@/platform/files.types';
import { pickers } from '@/platform/pickers';
import { isVideo } from '@/screens/share/types';

import { ANY_SIZE, useUploadCheck } from './useUploadCheck';

/** Goes on with a photo or video that was taken for this room when a phone's system ended the app behind the camera. */
export function useTakenPhoto(place: string, onChoose: (files: KeptFile[]) => void) {
  const check = useUploadCheck();
  const choose = useEffectEvent((file: KeptFile) => {
    const allowed = check([file], isVideo(file) ? ANY_SIZE : undefined);
    if (allowed.length > 0) onChoose(allowed);
  });
  useEffect(() => {
    pickers
      .findTaken(place)
      .then((file) => file && choose(file))
      .catch(logError);
  }, [place]);
}
