/** What somebody does, or what happens, with whom and what. */
export type Step = [name: string, ...values: string[]];

export type Failure = { kind: string; detail: string };

type Base = { steps: Step[] };

export type Model<Sequence extends Base> = {
  /** The settings of a sequence that names none. */
  usual: Omit<Sequence, 'steps'>;
  generate(chance: Chance): Sequence;
  /** Begins anew each time. `tell` takes what is to be seen before each step, where anybody looks. */
  run(sequence: Sequence, tell?: (text: string) => void): Promise<Failure | undefined>;
};

export type Chance = ReturnType<typeof chanceFrom>;

/** The same numbers each time for the same seed. */
function chanceFrom(seed: number) {
  let state = seed >>> 0;
  const next = () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let value = Math.imul(state ^ (state >>> 15), state | 1);
    value ^= value + Math.imul(value ^ (value >>> 7), value | 61);
    return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32;
  };
  const below = (end: number) => Math.floor(next() * end);
  return { below, pick: <T>(list: readonly T[]): T => list[below(list.length)]! };
}

const print = (text: string) => void process.stdout.write(`${text}\n`);

const show = ({ steps, ...settings }: Base) =>
  `WITH='${JSON.stringify(settings)}' STEPS='${steps.map((step) => step.join(' ')).join(' | ')}'`;

const readSteps = (text: string) =>
  text.split('|').flatMap((each) => (each.trim() ? [each.trim().split(' ') as Step] : []));

/** Leaves out steps, many at once and then one by one, as long as the same failure comes. */
async function shorten<S extends Base>({ run, usual }: Model<S>, failing: S, kind: string): Promise<S> {
  let best = failing;
  const fails = async (candidate: S) => {
    if ((await run(candidate))?.kind !== kind) return false;
    best = candidate;
    return true;
  };
  await fails({ ...best, ...usual });
  for (let size = best.steps.length; size >= 1; size = Math.floor(size / 2)) {
    for (let at = best.steps.length - size; at >= 0; at--) {
      const isShorter = await fails({ ...best, steps: best.steps.toSpliced(at, size) });
      // One less may let go of another.
      if (isShorter && size === 1) at = best.steps.length;
    }
  }
  return best;
}

/**
 * Tries one random sequence after the other, for as many seconds as `LASTS` says and beginning with the one that `SEED`
 * names, or the one in `STEPS` and `WITH`. Answers the kinds of failures that it found, each printed once.
 */
export async function explore<S extends Base>(model: Model<S>): Promise<string[]> {
  const steps = process.env.STEPS;
  if (steps !== undefined) {
    const sequence = { ...model.usual, ...JSON.parse(process.env.WITH ?? '{}'), steps: readSteps(steps) };
    const failure = await model.run(sequence, print);
    return failure ? [`${failure.kind}: ${failure.detail}`] : [];
  }
  const end = performance.now() + Number(process.env.LASTS ?? 5) * 1000;
  const found = new Set<string>();
  const first = Number(process.env.SEED ?? 1);
  let seed = first;
  for (; performance.now() < end; seed++) {
    const sequence = model.generate(chanceFrom(seed));
    const failure = await model.run(sequence);
    if (!failure || found.has(failure.kind)) continue;
    found.add(failure.kind);
    print(
      `${seed}: ${failure.kind}, ${failure.detail}\n${show(await shorten(model, sequence, failure.kind))}`,
    );
  }
  if (process.env.LASTS) print(`Sequences ${first} to ${seed - 1}`);
  return [...found];
}
