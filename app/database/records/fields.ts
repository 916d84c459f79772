import type { Model } from '@nozbe/watermelondb';
import { date, field, json as jsonField } from '@nozbe/watermelondb/decorators';

import { name as readName } from '@/lib/shapes';

import { sanitizer } from '../sanitizers';
import { readLastMessage } from './shapes';
import type { LastMessage } from './types';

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

/** A room's last message, as JSON text. That the server tells it once more, and when, is no change of it. */
export const lastMessage =
  (column: string): PropertyDecorator =>
  (...target) => {
    const stored = (json(column, readLastMessage) as (...all: unknown[]) => PropertyDescriptor)(...target);
    return {
      ...stored,
      set(this: Model, message: LastMessage | null | undefined) {
        const before = this._getRaw(column);
        const { _updatedAt }: Partial<LastMessage> = stored.get!.call(this) ?? {};
        if (message && _updatedAt) {
          stored.set!.call(this, { ...message, _updatedAt });
          if (this._getRaw(column) === before) return;
        }
        stored.set!.call(this, message);
      },
    };
  };

/**
 * A time whose fractions of a millisecond keep things of one moment in their order. They stay as long as the moment does; who
 * reads the time doesn't see them.
 */
export const moment =
  (column: string): PropertyDecorator =>
  (...target) => {
    const stored = (date(column) as (...all: unknown[]) => PropertyDescriptor)(...target);
    return {
      ...stored,
      set(this: Model, value: Date | string | number | null) {
        const before = Math.floor(Number(this._getRaw(column)));
        if (!value || new Date(value).getTime() !== before) stored.set!.call(this, value);
      },
    };
  };
