import { useEffect, useEffectEvent } from 'react';

import { logError } from '@/lib/log';
import type { KeptFile } from '@/platform/files.types';
import { pickers } from '@/platform/pickers';

import { useUploadCheck } from './useUploadCheck';

/** Goes on with a photo that was taken for this place when a phone's system ended the app behind the camera. */
export function useTakenPhoto(place: string, onChoose: (files: KeptFile[]) => void) {
  const check = useUploadCheck();
  const choose = useEffectEvent((file: KeptFile) => {
    const allowed = check([file]);
    if (allowed.length > 0) onChoose(allowed);
  });
  useEffect(() => {
    pickers
      .findTaken(place)
      .then((file) => file && choose(file))
      .catch(logError);
  }, [place]);
}
