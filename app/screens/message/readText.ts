import { messageWords } from '@/lib/messageWords';

import type { RowMessage } from './MessageContext';
import type { MessageHost } from './MessageHost';
import { getMessageTranslation } from './systemMessages';

/** The words of a message as its user wants them: translated where that is wanted. */
export const readText = (message: RowMessage, { translationLanguage }: MessageHost): string =>
  (message.autoTranslate && getMessageTranslation(message, translationLanguage)) || messageWords(message);

/** Whether its user has asked not to see it. */
export const isFromIgnored = ({ u }: RowMessage, { ignored }: MessageHost): boolean =>
  Boolean(ignored?.includes(u?._id ?? ''));
