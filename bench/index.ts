/*
 * Runs the measurements one after another and prints each ratio beside its limit. A ratio above
 * its limit sets the exit code to 1 but lets the rest run on.
 */
import { isTrial, type Measurement } from './measurement';
import { measureRoom } from './room';
import { measureRoomsList } from './roomsList';
import { measureStoring } from './storing';

const measurements: (() => Promise<Measurement | Measurement[]>)[] = [
  measureStoring,
  measureRoomsList,
  measureRoom,
];

async function main() {
  // The database's worker does not keep the process alive.
  const alive = setInterval(() => {}, 1000);
  for (const measure of measurements) {
    for (const { name, ratio, limit } of [await measure()].flat()) {
      // Stands before the trial's way out, so that a trial fails too when a median had no values
      // and the ratio is NaN.
      if (!Number.isFinite(ratio)) throw new Error(`Not measured: ${name}`);
      if (isTrial) {
        console.log(`measured  ${name}`);
        continue;
      }
      const isWithin = ratio <= limit;
      console.log(`${isWithin ? 'ok  ' : 'SLOW'} ${ratio.toFixed(2)} (at most ${limit})  ${name}`);
      if (!isWithin) process.exitCode = 1;
    }
  }
  clearInterval(alive);
}

void main();
