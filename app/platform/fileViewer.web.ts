import { album } from './album';
import { blobStore } from './blobStore';
import type { FileViewer, ViewedFile } from './fileViewer.types';
import { harmlessType } from './harmlessType';

/** Where a browser has no viewer, it would save the tab's content instead, under a name that nobody knows. */
const isShowable = ({ type }: File) =>
  !!harmlessType(type) && (type !== 'application/pdf' || navigator.pdfViewerEnabled);

/** What a file is can be told only once it is there. Until then its name is taken at its word. */
const PROMISING = /\.(pdf|txt|jpe?g|png|gif|webp|bmp|mp3|m4a|aac|wav|mp4|mov|webm)$/i;
const promisesToShow = (name: string) =>
  PROMISING.test(name) && (!/\.pdf$/i.test(name) || navigator.pdfViewerEnabled);

/** It stays this page's own until it is filled: one that is cut off could neither be filled nor closed from here. */
function openTab({ name, waiting }: ViewedFile): Window | null {
  const tab = window.open('', '_blank');
  if (!tab) return null;
  const { document: page } = tab;
  page.title = name;
  page.documentElement.style.colorScheme = 'light dark';
  // Phones draw a page as small as if it were made for a desk, unless told otherwise.
  const viewport = page.createElement('meta');
  viewport.name = 'viewport';
  viewport.content = 'width=device-width';
  page.head.append(viewport);
  Object.assign(page.body.style, {
    font: '16px/1.8 system-ui',
    height: '80vh',
    display: 'grid',
    placeContent: 'center',
    textAlign: 'center',
    whiteSpace: 'pre-wrap',
    overflowWrap: 'anywhere',
  });
  page.body.textContent = `${name}\n${waiting}`;
  return tab;
}

export const fileViewer: FileViewer = {
  async show(loading, viewed) {
    const tab = !viewed.hasTried && promisesToShow(viewed.name) ? openTab(viewed) : null;
    const leave = () => tab?.close();
    // Nobody would fill it any more.
    window.addEventListener('pagehide', leave);
    try {
      const path = await loading;
      const file = path && (await blobStore.load(path));
      // Whoever has closed the tab wants the file no longer.
      if (!file || tab?.closed) return leave();
      const address = blobStore.uri(path);
      if (tab && isShowable(file)) return tab.location.replace(address);
      leave();
      await album.save(address, viewed.name);
    } catch (error) {
      leave();
      throw error;
    } finally {
      window.removeEventListener('pagehide', leave);
    }
  },
};
