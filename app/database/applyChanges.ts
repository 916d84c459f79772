import type { Model, Query } from '@nozbe/watermelondb';
import type { CollectionChangeSet } from '@nozbe/watermelondb/Collection';
import type { SortBy, Where } from '@nozbe/watermelondb/QueryDescription';

import type { FormerRows } from './OfflineRecord';

type Value = string | number | boolean | null;
/** A record's column; undefined where the file may have something else. */
type Read = (column: string) => Value | undefined;

/** Undefined where only the database can tell. */
type Verdict = boolean | undefined;

const join = (verdicts: Verdict[], decisive: boolean): Verdict => {
  if (verdicts.includes(decisive)) return decisive;
  return verdicts.includes(undefined) ? undefined : !decisive;
};

const isSameKind = (one: unknown, other: unknown) =>
  one === null || other === null || typeof one === typeof other;

const ORDER = {
  gt: (one: number, other: number) => one > other,
  gte: (one: number, other: number) => one >= other,
  lt: (one: number, other: number) => one < other,
  lte: (one: number, other: number) => one <= other,
};

/** Whether the condition of a query holds, as the database would say. */
function holds(condition: Where, read: Read): Verdict {
  if (condition.type === 'and' || condition.type === 'or') {
    const verdicts = condition.conditions.map((each) => holds(each, read));
    return join(verdicts, condition.type === 'or');
  }
  if (condition.type !== 'where') return undefined;
  const left = read(condition.left);
  const { operator, right } = condition.comparison;
  if (left === undefined) return undefined;
  if ('values' in right && (operator === 'oneOf' || operator === 'notIn')) {
    const values: readonly unknown[] = right.values;
    // Nothing is known of a column without a value: it is neither in a list nor outside.
    if (left === null) return values.length ? false : undefined;
    if (!values.every((value) => isSameKind(left, value))) return undefined;
    return values.includes(left) === (operator === 'oneOf');
  }
  if (!('value' in right) || !isSameKind(left, right.value)) return undefined;
  if (operator === 'eq') return left === right.value;
  if (operator === 'notEq') return left !== right.value;
  if (!(operator in ORDER) || typeof right.value !== 'number') return undefined;
  return left !== null && ORDER[operator as keyof typeof ORDER](left as number, right.value);
}

/** The columns that conditions look at; undefined where these don't say. */
function findColumns(conditions: Where[]): string[] | undefined {
  const columns: string[] = [];
  for (const condition of conditions) {
    const isPlain = condition.type === 'where' && !('column' in condition.comparison.right);
    const isJoint = condition.type === 'and' || condition.type === 'or';
    const found = isPlain ? [condition.left] : isJoint ? findColumns(condition.conditions) : undefined;
    if (!found) return undefined;
    columns.push(...found);
  }
  return columns;
}

const readRow = (row: object): Read => {
  const values = row as Record<string, Value>;
  return (column) => values[column];
};

/** Where a value stands among others. The database has those without one first. */
const toPlace = (value: Value | undefined) => (value === null ? -Infinity : Number(value));

const compareBy = (sortBy: SortBy[]) => (one: Model, other: Model) => {
  for (const { sortColumn, sortOrder } of sortBy) {
    const before = toPlace(readRow(one._raw)(sortColumn));
    const after = toPlace(readRow(other._raw)(sortColumn));
    if (before !== after) return before < after === (sortOrder === 'asc') ? -1 : 1;
  }
  return 0;
};

/**
 * Answers what works out the records of a query after changes from those before, without the database: the same array where
 * nothing that the query or the `watched` columns look at is another one. Undefined where it can't tell for sure, as when
 * another page wrote: then the query has to be read again.
 */
export function createApplier<R extends Model>(query: Query<R>, watched: string[]) {
  const { collection, description, allTables } = query;
  const { where, sortBy, take, skip, sql, lokiTransform } = description;
  const { formerRows } = collection.database as unknown as { formerRows: FormerRows };
  const { columns } = collection.schema;
  const isPlain = allTables.length === 1 && !sql && !lokiTransform;
  const filtered = isPlain ? findColumns(where) : undefined;
  // Records that are deleted are told as such.
  const deciding = filtered?.filter((column) => column !== '_status');
  const sorted = sortBy.map(({ sortColumn }) => sortColumn);
  // Texts are ordered by the database's own rules.
  const isMovable =
    !take && !skip && sorted.every((column) => columns[column] && columns[column].type !== 'string');
  const compare = compareBy(sortBy);
  const matches = (read: Read) =>
    join(
      where.map((condition) => holds(condition, read)),
      false,
    );

  function place(rows: R[], moved: Map<R, boolean>): R[] | undefined {
    if (!isMovable) return undefined;
    const others = rows.filter((row) => !moved.has(row));
    const present = [...moved].flatMap(([row, isPresent]) => (isPresent ? row : []));
    if (!present.length) return others;
    // Without an order the database's own counts, which a changed record may have another place in.
    if (!sorted.length) return undefined;
    const all = [...others, ...present].sort(compare);
    const isSure = all.every(
      (row, index) =>
        index === 0 || compare(all[index - 1]!, row) !== 0 || !(moved.has(row) || moved.has(all[index - 1]!)),
    );
    return isSure ? all : undefined;
  }

  return (rows: R[], changes: CollectionChangeSet<R>): R[] | undefined => {
    // Told without any, something has changed that no record here stands for.
    if (!deciding || !changes.length) return undefined;
    const moved = new Map<R, boolean>();
    let isSeen = false;
    for (const { record, type } of changes) {
      const now = readRow(record._raw);
      if (type === 'created') {
        // What it leaves empty may have been stored by another page.
        if (matches((column) => now(column) ?? undefined) !== false) return undefined;
        continue;
      }
      const former = formerRows.get(record as never);
      if (type !== 'updated' || !former) return undefined;
      const before = readRow(former);
      const isChanged = (column: string) => now(column) !== before(column);
      isSeen ||= watched.some(isChanged);
      const mayMove = sorted.some(isChanged);
      if (!mayMove && !deciding.some(isChanged)) continue;
      const was = matches(before);
      const is = matches(now);
      if (was === undefined || is === undefined) return undefined;
      if (was !== is || (is && mayMove)) moved.set(record, is);
    }
    if (moved.size) return place(rows, moved);
    return isSeen ? [...rows] : rows;
  };
}
