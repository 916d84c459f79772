import { belongsTo, formatAttachmentUrl } from '@/client/credentials';
import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { showFailure } from '@/lib/showFailure';
import { openLink } from '@/navigation/openLink';
import { album } from '@/platform/album';
import { blobStore } from '@/platform/blobStore';
import { harmlessType } from '@/platform/harmlessType';
import { decodeTitle } from '@/screens/attachment/fileName';

import { downloadMedia } from './mediaFile';
import type { OpenFile } from './openFile.types';

/** A browser without a viewer would save the tab's content instead, under a name that nobody knows. */
const isShowable = ({ type }: File) =>
  !!harmlessType(type) && (type !== 'application/pdf' || navigator.pdfViewerEnabled);

/** Loaded by the app, so that no login stands in the address of a tab. */
export const openFile: OpenFile = async ({ link, name, theme, isUnshown, ...place }) => {
  const address = formatAttachmentUrl(link, undefined, undefined, place.baseUrl);
  if (!belongsTo(place.baseUrl, address)) return openLink(address, theme);
  if (!isUnshown) AppEventEmitter.emit('Toast', { message: i18n.t('Processing') });
  try {
    const path = await downloadMedia(link, place);
    const file = await blobStore.load(path);
    // A browser may refuse a tab that comes long after the press.
    const isShown = !isUnshown && file && isShowable(file) && window.open(blobStore.uri(path), '_blank');
    if (!isShown) await album.save(blobStore.uri(path), decodeTitle(name));
  } catch (error) {
    showFailure(error);
  }
};
