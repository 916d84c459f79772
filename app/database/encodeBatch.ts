import type { AppSchema, RawRecord, TableSchema } from '@nozbe/watermelondb';
import type { BatchOperation } from '@nozbe/watermelondb/adapters/type';

import type { SqliteStatement, SqliteValue } from '@/platform/sqlite/driver.types';

type Row = RawRecord & Record<string, SqliteValue>;

type Insertion = { sql: string; columns: string[] };

/** Of the columns only those that any of the rows fills: most are empty in all of them, and each value takes its time. */
function encodeInsertion({ name: table, columnArray }: TableSchema, rows: Row[]): Insertion {
  const filled = columnArray.flatMap(({ name }) => (rows.some((row) => row[name] !== null) ? name : []));
  const columns = ['id', '_status', '_changed', ...filled];
  // Another page may have stored the same record a moment ago, since both hear of it from the server.
  // The two become one then, and what this page left empty stays as it was.
  const merged = filled.map((name) => `"${name}" = coalesce(excluded."${name}", "${name}")`);
  const sql =
    `insert into "${table}" (${columns.map((name) => `"${name}"`).join(', ')}) ` +
    `values (${columns.map(() => '?').join(', ')}) ` +
    `on conflict ("id") do ${merged.length ? `update set ${merged.join(', ')}` : 'nothing'}`;
  return { sql, columns };
}

function encodeOperation(
  [type, tableName, target]: BatchOperation,
  insertionInto: (table: string) => Insertion,
): [sql: string, args: SqliteValue[]] | undefined {
  switch (type) {
    case 'create': {
      const { sql, columns } = insertionInto(tableName);
      return [sql, columns.map((name) => (target as Row)[name]!)];
    }
    case 'update': {
      // Only what was changed here: another page may have changed the rest meanwhile.
      const row = target as Row;
      const changed = row._changed.split(',').filter(Boolean).sort();
      row._changed = '';
      if (!changed.length) return undefined;
      const assignments = changed.map((name) => `"${name}" = ?`).join(', ');
      const args = [...changed.map((name) => row[name]!), row.id];
      return [`update "${tableName}" set ${assignments} where "id" = ?`, args];
    }
    case 'markAsDeleted':
      return [`update "${tableName}" set "_status" = 'deleted' where "id" = ?`, [target]];
    case 'destroyPermanently':
      return [`delete from "${tableName}" where "id" = ?`, [target]];
  }
}

export function encodeBatch(operations: BatchOperation[], schema: AppSchema): SqliteStatement[] {
  const insertions = new Map<string, Insertion>();
  const insertionInto = (table: string) => {
    const known = insertions.get(table);
    if (known) return known;
    const rows = operations.flatMap(([type, name, row]) => (type === 'create' && name === table ? row : []));
    const insertion = encodeInsertion(schema.tables[table]!, rows as Row[]);
    insertions.set(table, insertion);
    return insertion;
  };
  const statements: SqliteStatement[] = [];
  for (const operation of operations) {
    const encoded = encodeOperation(operation, insertionInto);
    if (!encoded) continue;
    const [sql, args] = encoded;
    const last = statements.at(-1);
    if (last?.[0] === sql) last[1].push(args);
    else statements.push([sql, [args]]);
  }
  return statements;
}
