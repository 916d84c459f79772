import type { ColumnSchema, ColumnType } from '@nozbe/watermelondb';

type Options = Pick<ColumnSchema, 'isOptional' | 'isIndexed'>;

/** May hold null; any other column holds its type's empty value instead. */
export const OPTIONAL: Options = { isOptional: true };
export const INDEXED: Options = { isIndexed: true };

const column =
  (type: ColumnType) =>
  (name: string, options: Options = {}): ColumnSchema => ({ name, type, ...options });

export const text = column('string');
export const number = column('number');
export const boolean = column('boolean');
