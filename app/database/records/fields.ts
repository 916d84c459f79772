import { json as jsonField } from '@nozbe/watermelondb/decorators';

import { sanitizer } from '../sanitizers';

/** A value kept as JSON text. Parsed once for all who read it: replace it, never change what was read. */
export const json = (column: string) => jsonField(column, sanitizer, { memo: true });
