import { useRef } from 'react';

import type { UpdatePromptHandle } from './UpdatePrompt';

/** A browser can install no package, and loads the newest app with its page. */
export const useUpdateCheck = () => useRef<UpdatePromptHandle>(null);
