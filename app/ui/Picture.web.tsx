/*
 * Shows a picture in the browser. An address that comes with headers or carries a login goes
 * through the held pictures, and the image has no source until one is found there; other addresses
 * are used as they are.
 */
import { Image } from 'expo-image';
import { useCallback, useSyncExternalStore } from 'react';

import { heldPictures } from '@/platform/heldPictures';
import { carriesLogin } from '@/platform/loginInAddress';

import type { PictureComponent, PictureSource } from './Picture.types';

const nothing = () => {};

/** What to show in the page, once it is there. */
function useShownAddress({ uri, headers }: PictureSource, priority: RequestPriority): string | undefined {
  const held = uri && (headers || carriesLogin(uri)) ? uri : undefined;
  // Memoised because useSyncExternalStore subscribes anew whenever this function changes. A
  // headers object created on each render would therefore hold the picture anew each time.
  const hold = useCallback(
    (onCome: () => void) =>
      held === undefined ? nothing : heldPictures.hold({ address: held, headers, priority }, onCome),
    [held, headers, priority],
  );
  return useSyncExternalStore(hold, () => (held === undefined ? uri : heldPictures.find(held)));
}

export const Picture: PictureComponent = ({ source, onLoad, onError, ...props }) => {
  // As browsers do it: what is said and read meanwhile goes first.
  const uri = useShownAddress(source, props.priority === 'high' ? 'high' : 'low');
  return (
    <Image
      source={uri ? { uri } : null}
      onLoad={(event) => {
        // Reported under the original address, under which it was held, not the one shown.
        if (source.uri) heldPictures.confirm(source.uri);
        onLoad?.(event);
      }}
      onError={(event) => {
        if (source.uri) heldPictures.giveUp(source.uri);
        onError?.(event);
      }}
      {...props}
    />
  );
};
