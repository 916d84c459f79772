import type { SignIn } from './signIn.types';

const FEATURES = 'popup,width=480,height=720';
const CLOSED_CHECK = 300;

/** Ends the listening to the window before. */
let leave = () => {};
let latest: Window | null = null;

/** A page that may know where it came from could lead the app's own window elsewhere. */
function open(url: string, keepsOpener = false): Window | null {
  leave();
  leave = () => {};
  // A second press begins anew.
  latest?.close();
  const opened = window.open('', '_blank', FEATURES);
  latest = opened;
  if (!opened) return null;
  if (!keepsOpener) opened.opener = null;
  opened.location.replace(url);
  return opened;
}

export const signIn: SignIn = {
  callback: `${window.location.origin}/sign-in.html`,
  Page: null,

  windows: {
    openForAnswer(url, credentialToken, onAnswer) {
      if (!open(url)) return false;
      // The callback page speaks on this channel. Whoever doesn't know the token can't.
      const channel = new BroadcastChannel(`sign-in ${credentialToken}`);
      leave = () => channel.close();
      channel.onmessage = ({ data }) => {
        channel.postMessage('taken');
        leave();
        onAnswer(String(data));
      };
      return true;
    },

    openUntilClosed(url, onClosed) {
      const opened = open(url);
      if (!opened) return false;
      // Beside a small window this page stays visible all along. Where a tab has covered it, Safari may not give it the focus
      // back before the next tap.
      let hasReturned = false;
      const notice = () => {
        hasReturned = !document.hidden;
      };
      document.addEventListener('visibilitychange', notice);
      const timer = setInterval(() => {
        // A page can cut itself off, and then counts as closed at once. But only then is the user back here.
        if (!opened.closed || !(hasReturned || document.hasFocus())) return;
        leave();
        onClosed();
      }, CLOSED_CHECK);
      leave = () => {
        clearInterval(timer);
        document.removeEventListener('visibilitychange', notice);
      };
      return true;
    },

    openForMessages(url, onMessage) {
      const opened = open(url, true);
      if (!opened) return false;
      const { origin } = new URL(url);
      const hear = (event: MessageEvent) => {
        if (event.source === opened && event.origin === origin) onMessage(event.data);
      };
      window.addEventListener('message', hear);
      leave = () => {
        window.removeEventListener('message', hear);
        opened.close();
      };
      return true;
    },

    close: () => leave(),
  },
};
