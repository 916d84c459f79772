type HotModule = { id: unknown; hot?: { accept(onSaved: () => void): void } };

const tables = new Map<string, object>();
let redraw = () => {};

/**
 * A table that many modules read. When its file is saved during development, what is new shows where one stands: it goes into
 * the table that the others already hold. Else hot reload would run all of them again, and much of the app would start twice.
 */
export function hotTable<Table extends object>({ hot }: HotModule, name: string, table: Table): Table {
  if (!hot) return table;
  hot.accept(() => redraw());
  const held = tables.get(name) ?? table;
  tables.set(name, held);
  return Object.assign(held, table) as Table;
}

export function onTableSaved(listener: () => void) {
  redraw = listener;
}
