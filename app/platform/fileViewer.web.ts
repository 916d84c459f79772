import { album } from './album';
import { blobStore } from './blobStore';
import type { FileViewer, ViewedFile } from './fileViewer.types';
import { harmlessType } from './harmlessType';
import { mediaElsewhere } from './mediaElsewhere';

/** Until a server begins to send a file, in milliseconds. */
const LONGEST_START = 20_000;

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

function fill(tab: Window, address: string) {
  // Whatever the file is, neither it nor a page that it links to gets hold of this one.
  tab.opener = null;
  tab.location.replace(address);
}

/** Shows in a tab what only the browser can read. */
function leadOn(tab: Window, address: string) {
  fill(tab, address);
  setTimeout(() => {
    try {
      // It was saved instead. Another origin's page would refuse to tell where it is.
      if (tab.location.href === 'about:blank') tab.close();
    } catch {}
  }, LONGEST_START);
}

/** By then it may be too late for a tab. What no browser shows is saved from a frame as well. */
function handOver(address: string, name: string) {
  if (promisesToShow(name)) {
    const link = document.createElement('a');
    Object.assign(link, { href: address, target: '_blank', rel: 'noopener noreferrer' });
    return link.click();
  }
  const frame = document.createElement('iframe');
  frame.hidden = true;
  frame.setAttribute('sandbox', 'allow-downloads');
  frame.src = address;
  document.body.append(frame);
  setTimeout(() => frame.remove(), LONGEST_START);
}

export const fileViewer: FileViewer = {
  async show(loading, viewed) {
    const tab = !viewed.hasTried && promisesToShow(viewed.name) ? openTab(viewed) : null;
    const leave = () => tab?.close();
    // Nobody would fill it any more.
    window.addEventListener('pagehide', leave);
    try {
      const path = await loading;
      const elsewhere = path && mediaElsewhere.find(path);
      if (elsewhere) return tab ? leadOn(tab, elsewhere) : handOver(elsewhere, viewed.name);
      const file = path && (await blobStore.load(path));
      // Whoever has closed the tab wants the file no longer.
      if (!file || tab?.closed) return leave();
      const address = blobStore.uri(path);
      if (tab && isShowable(file)) return fill(tab, address);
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
