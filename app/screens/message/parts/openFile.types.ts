import type { ThemeName } from '@/theme';

import type { MessageContextValue } from '../MessageContext';

type File = Pick<MessageContextValue, 'user' | 'baseUrl'> & {
  /** The address, or the path on the server. */
  link: string;
  name?: string;
  theme: ThemeName;
  /** It was tried to be shown here, in vain. */
  isUnshown?: boolean;
};

/** Shows the file of a message outside the app. Never fails. */
export type OpenFile = (file: File) => Promise<void>;
