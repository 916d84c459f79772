import { json as jsonField } from '@nozbe/watermelondb/decorators';

import { sanitizer } from '../sanitizers';

/**
 * A value kept as JSON text. Parsed once for all who read it: replace it, never change what was read. With `read`, only
 * what has the expected shape gets in or out.
 */
export const json = (column: string, read: (value: unknown) => unknown = sanitizer) =>
  jsonField(column, read, { memo: true });
