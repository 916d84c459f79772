/*
 * Judges whether the messages stored on a modelled device agree with the server's list, and
 * answers the first difference as a failure, or undefined. What the device itself reports comes
 * first, then the rows after its last marker. Next the gaps are loaded one press at a time, with a
 * comparison after each, until no marker is left. Only then are missing older messages and the
 * order of equal times judged, since both need a list without gaps.
 */
import type { MessageRecord } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

import type { Failure } from '@/sync/models/chance';
import { pass } from '@/sync/models/clock';
import { isMarker } from './Device';
import type { Message } from './Server';
import type { World } from './steps';

const byTime = (a: { ts: Date }, b: { ts: Date }) => +a.ts - +b.ts;

/** Compares what stands on the device, from the oldest that is unbroken, with the end of the server's list. */
function compare(rows: MessageRecord[], all: Message[]): Failure | undefined {
  const known = new Map(all.map((each) => [each._id, each]));
  // A message that failed to send and that the server doesn't know is rightly on the device alone,
  // so it is left out here.
  const stored = rows.filter(({ id, status }) => status !== MessageStatus.ERROR || known.has(id));
  const listed = stored.map(({ id }) => id);
  const fail = (kind: string, detail: unknown) => ({
    kind,
    detail: `${detail}; device: ${listed.join(' ')}; server: ${all.map(({ _id }) => _id).join(' ')}`,
  });
  // Once this finds nothing, each stored id is in known, which the non-null assertions below rely
  // on.
  const gone = stored.find(({ id }) => !known.has(id));
  if (gone) return fail(gone.status ? 'waits for ever' : 'deleted, but stands there', gone.id);
  if (all.length && !stored.length) return fail('missing', 'everything');
  const oldest = stored[0];
  // Older messages may simply not be loaded yet. With server times 1, 2, 3, 4 and a device that
  // begins at 2, only 3 and 4 are expected.
  const expected = oldest ? all.filter((each) => +each.ts > +known.get(oldest.id)!.ts) : [];
  const missing = expected.find(({ _id }) => !listed.includes(_id));
  if (missing) return fail('missing', missing._id);
  for (const row of stored) {
    const { msg, ts, tcount = 0 } = known.get(row.id)!;
    // A reply that still has a status may explain a differing count. It is sought in rows, not
    // stored, so that failed replies count too.
    const isAnswered = rows.some(({ tmid, status }) => tmid === row.id && status);
    if ((row.tcount ?? 0) !== tcount && !isAnswered) return fail('wrong number of replies', row.id);
    if (row.msg !== msg) return fail('old text', row.id);
    if (row.status) return fail('not marked as sent', row.id);
    if (+row.ts !== +ts) return fail('wrong time', row.id);
  }
  // The sort is stable, so rows of equal time keep their places and can't fail here; equalOrder
  // looks at those.
  const sorted = [...stored].sort(byTime);
  if (sorted.some((row, index) => row !== stored[index])) return fail('wrong order', '');
  return undefined;
}

/**
 * Compares only the ids that both sides have: server a, b, c and device a, x, c both shrink to a,
 * c, which agree.
 */
const equalOrder = (rows: MessageRecord[], all: Message[]) => {
  const listed = rows.map(({ id }) => id);
  const known = all.map(({ _id }) => _id).filter((id) => listed.includes(id));
  return known.every((id, index) => id === listed.filter((each) => known.includes(each))[index]);
};

/** Answers the first thing that is not as the server has it. */
export async function check({ server, device }: World): Promise<Failure | undefined> {
  const { shown, odd } = device;
  if (odd) return odd;
  if (shown?.failure) return { kind: 'strip stays', detail: shown.failure };
  if (shown?.isLoading) return { kind: 'loads for ever', detail: '' };
  const whole = async (place: string) => {
    const rows = await device.rows();
    // Without a marker findLastIndex gives -1, so the slice starts at 0 and takes all rows.
    const found = compare(rows.slice(rows.findLastIndex(isMarker) + 1), server.bearable);
    return found && { ...found, kind: `${found.kind}${place}` };
  };
  const top = await whole('');
  if (top) return top;
  // Taken before any gap is loaded, but reported last, so that other failures are named first.
  const isEqual = equalOrder(await device.rows(), server.bearable);
  for (let presses = 0; ; presses++) {
    const markers = await device.markers();
    if (!markers.length) break;
    // Ends a loop that makes no progress: with 20 messages in server.all it gives up after 51
    // presses.
    if (presses > 2 * server.all.length + 10) return { kind: 'gap never closes', detail: markers[0]!.id };
    // The newest gap first, and now and then another.
    const marker = markers[presses % 3 === 2 ? markers.length - 1 : 0]!;
    let reason: unknown;
    // Not awaited; a rejection is kept in reason, which is read once pass(100) is over.
    device.loadMore(marker).catch((error) => (reason = error));
    await pass(100);
    if (reason) return { kind: 'gap can’t be loaded', detail: `${marker.id} ${reason}` };
    const behind = await whole(', while gaps are loaded');
    if (behind) return behind;
  }
  const all = await whole(', once all gaps are loaded');
  if (all) return all;
  const rows = await device.rows();
  // With no rows the bound is 0, the start of the epoch, so messages with present-day times don't
  // match.
  const unloaded = server.bearable.find(({ ts }) => +ts < +(rows[0]?.ts ?? 0));
  if (unloaded)
    return { kind: 'missing, and no marker', detail: `${unloaded._id} and before ${rows[0]!.id}` };
  if (!isEqual || !equalOrder(rows, server.bearable)) {
    return { kind: 'order of equal times', detail: rows.map(({ id }) => id).join(' ') };
  }
  return undefined;
}

/** With STEPS, what stands where before each step. */
