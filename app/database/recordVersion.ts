import type { Model } from '@nozbe/watermelondb';

const versions = new WeakMap<Model, number>();

/** A record stays the same object when it changes: this number tells whether it did. */
export const recordVersion = (record: Model) => versions.get(record) ?? 0;

export const markChanged = (record: Model) => versions.set(record, recordVersion(record) + 1);
