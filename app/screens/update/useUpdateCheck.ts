import { useEffect, useRef } from 'react';

import { logError } from '@/lib/log';
import { device } from '@/platform/device';

import { checkVersion } from './checkVersion';
import type { UpdatePromptHandle } from './UpdatePrompt';

/**
 * Looks once for a newer app and offers it in the `UpdatePrompt` that gets the answer as its ref. While the screen has
 * none to show, the offer waits for the next start.
 */
export function useUpdateCheck() {
  const prompt = useRef<UpdatePromptHandle>(null);
  useEffect(() => {
    // Apple's phones take their apps from the store alone.
    if (device.isIOS) return;
    const check = async () => {
      const update = await checkVersion();
      if (!update) return;
      // Before the offer, so that it can be kept.
      const { DownloadProgressDialog } = await import('./DownloadProgressDialog');
      prompt.current?.showUpdate(update, DownloadProgressDialog);
    };
    check().catch(logError);
  }, []);
  return prompt;
}
