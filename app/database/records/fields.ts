import { field, json as jsonField } from '@nozbe/watermelondb/decorators';

import { name as readName } from '@/lib/shapes';

import { sanitizer } from '../sanitizers';

/** A name that others chose: kept as it is, and read so that it can stand within other text. */
export const chosenName =
  (column: string): PropertyDecorator =>
  (...target) => {
    const stored = (field(column) as (...all: unknown[]) => PropertyDescriptor)(...target);
    return {
      ...stored,
      get() {
        const value = stored.get!.call(this);
        return readName(value) ?? value;
      },
    };
  };

/**
 * A value kept as JSON text. Parsed once for all who read it: replace it, never change what was read. With `read`, only
 * what has the expected shape gets in or out.
 */
export const json = (column: string, read: (value: unknown) => unknown = sanitizer) =>
  jsonField(column, read, { memo: true });
