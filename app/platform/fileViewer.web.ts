import { album } from './album';
import { blobStore } from './blobStore';
import type { FileViewer } from './fileViewer.types';
import { harmlessType } from './harmlessType';

/** A browser without a viewer would save the tab's content instead, under a name that nobody knows. */
const isShowable = ({ type }: File) =>
  !!harmlessType(type) && (type !== 'application/pdf' || navigator.pdfViewerEnabled);

export const fileViewer: FileViewer = {
  async show(path, name, hasTried) {
    const file = await blobStore.load(path);
    // A browser may refuse a tab that comes long after the press.
    const isShown = !hasTried && file && isShowable(file) && window.open(blobStore.uri(path), '_blank');
    if (!isShown) await album.save(blobStore.uri(path), name);
  },
};
