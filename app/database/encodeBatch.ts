import type { AppSchema, RawRecord, TableSchema } from '@nozbe/watermelondb';
import type { BatchOperation } from '@nozbe/watermelondb/adapters/type';

import type { SqliteStatement, SqliteValue } from '@/platform/sqlite/driver.types';

type Row = RawRecord & Record<string, SqliteValue>;

const OWN_COLUMNS = ['id', '_status', '_changed'];

const insertions = new Map<TableSchema, { sql: string; columns: string[] }>();

function insertionInto(table: TableSchema) {
  let insertion = insertions.get(table);
  if (!insertion) {
    const names = table.columnArray.map(({ name }) => name);
    const columns = [...OWN_COLUMNS, ...names];
    // Another page may have stored the same record a moment ago, since both hear of it from the server.
    // The two become one then, and what this page left empty stays as it was.
    const merged = names.map((name) => `"${name}" = coalesce(excluded."${name}", "${name}")`);
    const sql =
      `insert into "${table.name}" (${columns.map((name) => `"${name}"`).join(', ')}) ` +
      `values (${columns.map(() => '?').join(', ')}) ` +
      `on conflict ("id") do update set ${merged.join(', ')}`;
    insertion = { sql, columns };
    insertions.set(table, insertion);
  }
  return insertion;
}

function encodeOperation(
  [type, tableName, target]: BatchOperation,
  schema: AppSchema,
): [sql: string, args: SqliteValue[]] | undefined {
  switch (type) {
    case 'create': {
      const { sql, columns } = insertionInto(schema.tables[tableName]!);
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
  const statements: SqliteStatement[] = [];
  for (const operation of operations) {
    const encoded = encodeOperation(operation, schema);
    if (!encoded) continue;
    const [sql, args] = encoded;
    const last = statements.at(-1);
    if (last?.[0] === sql) last[1].push(args);
    else statements.push([sql, [args]]);
  }
  return statements;
}
