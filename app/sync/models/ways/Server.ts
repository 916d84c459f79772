import { sleep } from '../clock';

/** How a call goes wrong: it is refused, one too many or lost on its way, its answer is lost, or one of both takes long. */
export const MISHAPS = ['refuse', 'many', 'dead', 'lost', 'late', 'slow', 'bare'] as const;
export type Mishap = (typeof MISHAPS)[number];

export const LATENCY = 10;
const LONG = 4000;

/** A message as it stands on the server. A file has its name for a text. */
export type Arrival = {
  _id: string;
  rid: string;
  msg: string;
  tmid?: string;
  u: { _id: string };
  at: number;
  deletedAt?: number;
};

/** Thrown where nobody answers. */
export class CutOff extends Error {}
/** Thrown where the server has had too many calls. */
export class OneTooMany extends Error {}

export class Server {
  isUp = true;
  /** Counts the connections: what belongs to an earlier one is gone with it. */
  connection = 0;
  arrivals: Arrival[] = [];
  mishaps: { call: string; mishap: Mishap }[] = [];
  /** When something began to be on its way for long. */
  private longWays: number[] = [];
  /** The tokens that it still takes. */
  sessions = new Set<string>();
  private count = 0;

  constructor(
    readonly url: string,
    private readonly tell: (server: Server, arrival: Arrival) => void,
  ) {}

  /** Takes a call to the server and its answer back, as far as they get. Without an answer it was refused. */
  async take<T>(call: string, work: () => T): Promise<T | undefined> {
    const { connection } = this;
    const index = this.mishaps.findIndex((each) => each.call === call);
    const mishap = index < 0 ? undefined : this.mishaps.splice(index, 1)[0]!.mishap;
    const travel = async (isLong: boolean) => {
      if (isLong) this.longWays.push(Date.now());
      await sleep(isLong ? LONG : LATENCY);
      if (!this.isUp || connection !== this.connection) throw new CutOff();
    };
    await travel(mishap === 'slow');
    if (mishap === 'dead') throw new CutOff();
    if (mishap === 'refuse') return undefined;
    if (mishap === 'many') throw new OneTooMany();
    const answer = work();
    await travel(mishap === 'late');
    if (mishap === 'lost') throw new CutOff();
    return answer && mishap === 'bare' ? ({} as T) : answer;
  }

  /** Whether a text may have been on its way then, or the answer that nobody had deleted it. */
  hadLongWay = (time: number) => this.longWays.some((begin) => begin <= time && time <= begin + LONG);

  /** A text that it has is known by its id, unless it was deleted. */
  store({ _id = `file ${++this.count}`, ...given }: Omit<Arrival, '_id' | 'at'> & { _id?: string }): Arrival {
    const known = this.arrivals.find((each) => each._id === _id && !each.deletedAt);
    if (known) return known;
    const arrival = { _id, ...given, at: Date.now() };
    this.arrivals.push(arrival);
    void sleep(LATENCY + 5).then(() => this.tell(this, arrival));
    return arrival;
  }

  cut() {
    if (this.isUp) this.connection++;
    this.isUp = false;
  }
}

export const payload = ({ _id, rid, msg, tmid, u, at }: Arrival) => ({
  ...{ _id, rid, msg, u, ts: new Date(at), _updatedAt: new Date(at) },
  ...(tmid && { tmid }),
});

/** What a room's members are told after a gap, with the deletions since a time. */
export const changesIn = ({ arrivals }: Server, room: string, since = 0) => {
  const all = arrivals.filter(({ rid }) => rid === room);
  const isThere = (id: string) => all.some(({ _id, deletedAt }) => _id === id && !deletedAt);
  return {
    update: all.filter(({ deletedAt }) => !deletedAt).map(payload),
    remove: all
      .filter(({ _id, deletedAt }) => !isThere(_id) && deletedAt! >= since)
      .map(({ _id }) => ({ _id })),
  };
};

export const filesIn = ({ arrivals }: Server, room: string) =>
  arrivals
    .filter(({ rid, _id, deletedAt }) => rid === room && !deletedAt && _id.startsWith('file'))
    .map(({ _id, msg: name, u, at }) => ({ _id, name, userId: u._id, uploadedAt: new Date(at) }))
    .reverse();
