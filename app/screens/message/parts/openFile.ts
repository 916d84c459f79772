import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { showFailure } from '@/lib/showFailure';
import { openLink } from '@/navigation/openLink';
import { fileViewer } from '@/platform/fileViewer';
import { decodeTitle } from '@/screens/attachment/fileName';
import { store } from '@/store';
import { isLocked } from '@/store/selectors';
import { getContext } from '@/sync/context';
import type { ThemeName } from '@/theme';

import { downloadMedia, type Place } from './mediaFile';
import { addressElsewhere } from './pictureSource';

type File = Place & {
  /** The address, or the path on the server. */
  link: string;
  name?: string;
  theme: ThemeName;
  /** It was tried to be shown here, in vain. */
  isUnshown?: boolean;
};

/**
 * Shows the file of a message outside the app. Loaded by the app, so that no login stands in an address that others see.
 * Never fails.
 */
export async function openFile({ link, name, theme, isUnshown, ...place }: File): Promise<void> {
  const elsewhere = addressElsewhere(link, place.baseUrl);
  if (elsewhere) return openLink(elsewhere, theme);
  const context = getContext();
  // It may come after a logout, or when the device is in other hands.
  const isWanted = () => getContext() === context && !isLocked(store.getState());
  if (!isUnshown) AppEventEmitter.emit('Toast', { message: i18n.t('Processing') });
  try {
    const loading = downloadMedia(link, place).then((path) => (isWanted() ? path : undefined));
    await fileViewer.show(loading, {
      name: decodeTitle(name),
      waiting: i18n.t('Downloading'),
      hasTried: isUnshown,
    });
  } catch (error) {
    if (isWanted()) showFailure(error);
  }
}
