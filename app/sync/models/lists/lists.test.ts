/** @jest-environment node */
import { type Model as StoredRecord, Q, type Query } from '@nozbe/watermelondb';

import { MessageRecord, prepareSave, saveBatch, SubscriptionRecord } from '@/database';
import { addIndexes } from '@/database/addIndexes';
import { OfflineDatabase } from '@/database/OfflineDatabase';
import { appMigrations } from '@/database/schema/appMigrations';
import { appSchema } from '@/database/schema/appSchema';
import { SqliteAdapter } from '@/database/SqliteAdapter';
import { watchQuery } from '@/database/watchQuery';

import { type Chance, explore, type Model, type Step } from '../chance';

jest.setTimeout(24 * 3_600_000);

/**
 * Milliseconds that one look may take for all lists together, not for each: the deadline is set
 * once, before the first list.
 */
const PATIENCE = 10_000;

type Page = ReturnType<typeof openPage>;

/** Each page of a browser has records of its own, and writes to the same file. */
function openPage(dbName: string) {
  const adapter = new SqliteAdapter({
    dbName,
    schema: appSchema,
    migrations: appMigrations,
    onOpened: addIndexes,
  });
  return new OfflineDatabase({ adapter, modelClasses: [SubscriptionRecord, MessageRecord] });
}

/**
 * The columns serve twice: watchQuery gets them, and describeRows prints them beside the id. With
 * none given, the comparison covers just which rows there are and, if the query sorts, their
 * order.
 */
type Watched = { name: string; columns: string[]; query(page: Page): Query<StoredRecord> };

const ofRooms = (name: string, columns: string[], ...clauses: Q.Clause[]): Watched => ({
  name,
  columns,
  query: (page) => page.get('subscriptions').query(...clauses) as never,
});
const ofMessages = (name: string, columns: string[], ...clauses: Q.Clause[]): Watched => ({
  name,
  columns,
  query: (page) => page.get('messages').query(...clauses) as never,
});

const LISTED = [
  Q.where('archived', false),
  Q.where('open', true),
  Q.sortBy('f', Q.desc),
  Q.sortBy('room_updated_at', Q.desc),
];
const PLACING = ['t', 'f', 'prid', 'unread'];
const NAMED = Q.or(Q.where('name', Q.like('%a%')), Q.where('fname', Q.like('%a%')));
/**
 * Null has its own clause, since in SQL NULL NOT IN ('uj', 'ul') is not true, and a message
 * without a type would drop out.
 */
const SHOWN = [
  Q.where('rid', 'r1'),
  Q.or(Q.where('t', null), Q.where('t', Q.notIn(['uj', 'ul']))),
  Q.or(Q.where('tmid', null), Q.where('tshow', true)),
];

/** In the ways that the screens ask. */
const WATCHED: Watched[] = [
  ofRooms('the list', PLACING, ...LISTED),
  ofRooms('its first rooms', PLACING, ...LISTED, Q.take(3)),
  ofRooms('unread elsewhere', ['unread'], Q.where('id', Q.notEq('r1')), Q.where('unread', Q.gt(0))),
  ofRooms('a room', ['name', 'draft_message'], Q.where('id', 'r1')),
  ofRooms('a room, come or gone', [], Q.where('id', 'r1')),
  ofRooms('conversations', ['room_updated_at'], Q.where('t', 'd'), Q.sortBy('room_updated_at', Q.desc)),
  ofRooms('a team', ['name'], Q.where('team_id', 'a')),
  ofRooms('chosen', [], Q.where('id', Q.oneOf(['r1', 'r2'])), Q.where('team_id', '')),
  ofRooms('found', [], Q.where('t', Q.oneOf(['c', 'p'])), NAMED, Q.sortBy('room_updated_at', Q.desc)),
  ofRooms('by name', [], Q.where('open', true), Q.sortBy('name')),
  ofMessages('a history', ['ts'], ...SHOWN, Q.where('ts', Q.gte(2)), Q.sortBy('ts', Q.asc)),
  ofMessages('a stretch', ['ts'], ...SHOWN, Q.where('ts', Q.lt(4)), Q.sortBy('ts', Q.asc)),
  ofMessages('failed', [], Q.where('id', Q.oneOf(['m1', 'm2'])), Q.where('status', 2), Q.sortBy('ts', Q.asc)),
  ofMessages(
    'the latest of a kind',
    [],
    Q.where('rid', 'r1'),
    Q.where('t', Q.oneOf(['uj'])),
    Q.sortBy('ts', Q.desc),
    Q.take(1),
  ),
];

/**
 * Up to six records share these eight times, so ties occur, and the bounds of 2 and 4 in the
 * message queries let a change of ts move a row in or out of a list.
 */
const TIMES = [1, 2, 3, 4, 5, 6, 7, 8];
/**
 * A value repeated in a list is picked more often: open is true three times out of four. No value
 * may contain & or =, because prepare() splits the written change at these signs.
 */
const VALUES = {
  subscriptions: {
    f: [true, false],
    open: [true, true, true, false],
    archived: [false, false, false, true],
    unread: [0, 1, 2],
    room_updated_at: TIMES,
    t: ['c', 'd', 'p'],
    team_id: ['', 'a', 'b'],
    name: ['a', 'B', 'ab', '字', '😀'],
    draft_message: [null, 'one', 'two'],
  },
  messages: {
    rid: ['r1', 'r1', 'r2'],
    ts: TIMES,
    t: [null, null, 'uj', 'rm'],
    tmid: [null, 'm1'],
    tshow: [null, true, false],
    status: [null, 0, 2],
    msg: ['hi', 'ho'],
  },
};
type Table = keyof typeof VALUES;

/** What is written together, as "id.column=value", "+id.column=value" for what may be new, and "-id" for what goes. */
function chooseChange({ pick, below }: Chance): string {
  const table = pick<Table>(['subscriptions', 'subscriptions', 'messages']);
  const id = (table === 'messages' ? 'm' : 'r') + (1 + below(6));
  const kind = pick(['', '', '', '', '+', '+', '-']);
  if (kind === '-') return `-${id}`;
  const columns: Record<string, readonly unknown[]> = VALUES[table];
  // A possibly new record gets four columns, others one or two. The same column may be drawn
  // twice, and then the later value stands, as fill() sets them in order.
  const count = kind ? 4 : 1 + below(2);
  const chosen = Array.from({ length: count }, () => pick(Object.keys(columns)));
  return `${kind}${id}.${chosen.map((name) => `${name}=${JSON.stringify(pick(columns[name]!))}`).join('&')}`;
}

type Settings = { pages: number };

function generate(chance: Chance): Settings & { steps: Step[] } {
  const pages = chance.pick([1, 1, 2]);
  const steps = Array.from({ length: 4 + chance.below(30) }, (): Step => {
    // Half of the steps are looks on average. Writes in a row between two of them can overlap, as
    // take() doesn't wait for them.
    if (chance.below(2) === 0) return ['look'];
    const name = chance.pick(['write', 'write', 'write', 'write', 'fail']);
    const page = chance.pick(pages === 1 ? ['0'] : ['0', '0', '0', '1']);
    return [name, page, ...Array.from({ length: 1 + chance.below(3) }, () => chooseChange(chance))];
  });
  return { pages, steps };
}

/** Answers the prepared record. Nothing is waited for between that and the write. */
async function prepare(page: Page, change: string): Promise<() => StoredRecord | undefined> {
  // For "+r3.unread=2&f=true" this gives "+", "r3" and "unread=2&f=true"; for "-r3" the changes
  // are empty.
  const [, kind, id, changes = ''] = /^([+-]?)(\w+)\.?(.*)$/.exec(change)!;
  const collection = page.get(id!.startsWith('m') ? 'messages' : 'subscriptions') as ReturnType<
    typeof page.get<'subscriptions'>
  >;
  const [record] = await collection.query(Q.where('id', id!)).fetch();
  const fill = (row: StoredRecord) => {
    for (const each of changes.split('&')) {
      const [column, value] = each.split('=');
      row._setRaw(column!, JSON.parse(value!));
    }
  };
  // With no such record, a removal or an update comes to undefined, while "+" hands the missing
  // record on to prepareSave.
  if (kind === '-') return () => record?.prepareDestroyPermanently();
  if (kind === '+') return () => prepareSave(collection, id!, record, fill);
  return () => record?.prepareUpdate(fill);
}

/**
 * Numbers the runs, so that each has a file name of its own and doesn't start with the rows of the
 * sequence before.
 */
let files = 0;

type Values = (column: string) => unknown;

/** What there is to see of a list. The file has numbers in place of yes and no. */
const describeRows = (rows: Values[], { columns }: Watched) =>
  rows.map((read) =>
    ['id', ...columns]
      .map((column) => (typeof read(column) === 'boolean' ? Number(read(column)) : read(column)))
      .join(' '),
  );

const model: Model<Settings & { steps: Step[] }> = {
  usual: { pages: 1 },
  generate,
  async run({ steps, pages: count }, tell) {
    const dbName = `lists-${++files}.db`;
    const pages = Array.from({ length: count }, () => openPage(dbName));
    const lists = pages.flatMap((page, number) =>
      WATCHED.map((watched) => {
        // Here shown stays undefined until watchQuery first answers. That differs from the empty
        // text of an empty list, so a list that never answered can't pass for one without rows.
        const list = {
          name: `${watched.name} (${number})`,
          watched,
          shown: undefined as string[] | undefined,
        };
        const stop = watchQuery(watched.query(page), watched.columns, {
          onRows: (rows) =>
            (list.shown = describeRows(
              rows.map((row) => (column) => row._getRaw(column)),
              watched,
            )),
          // An error takes the place of the rows, so look() reports its text as a mismatch.
          onError: (error) => (list.shown = [String(error)]),
        });
        return { list, stop };
      }),
    );
    let underway: Promise<unknown>[] = [];

    /** Each list shows what is in the file. */
    const look = async () => {
      // Unfinished writes could still change the file after the stored rows are read, which
      // happens once for each list.
      await Promise.all(underway);
      underway = [];
      const end = performance.now() + PATIENCE;
      for (const { list } of lists) {
        const { watched } = list;
        // Lists of the second page are compared through the first page's connection too: both have
        // the same file, so what one page writes has to reach the other's lists.
        const query = watched.query(pages[0]!);
        // Without a sort clause SQL promises no order, so both sides are sorted before they are
        // compared.
        const isOrdered = query.description.sortBy.length > 0;
        const arrange = (rows: string[] | undefined) => (isOrdered ? rows : rows?.toSorted())?.join();
        const rows: Record<string, unknown>[] = await query.unsafeFetchRaw();
        const stored = arrange(
          describeRows(
            rows.map((row) => (column) => row[column]),
            watched,
          ),
        );
        while (arrange(list.shown) !== stored) {
          if (performance.now() > end) {
            return { kind: list.name, detail: `"${arrange(list.shown)}" in place of "${stored}"` };
          }
          await new Promise((resolve) => setTimeout(resolve, 5));
        }
      }
      return undefined;
    };

    const take = async ([name, page, ...changes]: Step) => {
      const database = pages[Number(page)]!;
      // The records are fetched before the write begins, so another batch may change or remove
      // them in between.
      const prepared = await Promise.all(changes.map((change) => prepare(database, change)));
      const write = saveBatch(database, () => {
        const records = prepared.map((each) => each());
        // Thrown when the changes are already prepared but not handed over: the lists must then
        // still show what the file has.
        if (name === 'fail') throw new Error('refused');
        return records;
      });
      // The write isn't awaited, so the next step can run into it. Its error is dropped here, as a
      // refused batch is expected and would otherwise reject the Promise.all in look().
      underway.push(write.catch(() => {}));
    };

    try {
      // A last look checks the writes that follow the sequence's own last look.
      for (const step of [...steps, ['look'] as Step]) {
        tell?.(step.join(' '));
        const failure = step[0] === 'look' ? await look() : await take(step);
        if (failure) return failure;
      }
      return undefined;
    } finally {
      for (const { stop } of lists) stop();
    }
  },
};

test('what is shown of the stored records is what reading them again would show', async () => {
  expect(await explore(model)).toEqual([]);
});
