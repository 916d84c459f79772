import { name as readName } from '@/lib/shapes';
import { tidyName } from '@/lib/tidyName';

import type { RowMessage } from './MessageContext';

/** What the author of a message is called, and what the sender wants them called in its place. */
export const findAuthor = ({ u, alias }: Pick<RowMessage, 'u' | 'alias'>) => ({
  alias: tidyName(readName(alias) ?? ''),
  name: tidyName(u?.name || u?.username || ''),
});
