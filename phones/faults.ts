/*
 * Makes the stack of an error readable, by replacing places in the built script with the file and
 * line of the source they came from.
 */
import { readFileSync } from 'node:fs';
import { SourceMap } from 'node:module';

import { type Platform, scriptOf } from './build';

const PLACE = /[^\s()]*\.js:(\d+):(\d+)/g;
const MOST_LINES = 20;

/** An error with the places in the sources, where its stack names some in the built script. */
export function describeFault(error: unknown, platform: Platform): string {
  const { message, stack, componentStack } = Object(error) as Partial<Error> & { componentStack?: string };
  const script = scriptOf(platform);
  const map = new SourceMap(JSON.parse(readFileSync(`${script}.map`, 'utf8')));
  const readable = (lines: string) =>
    lines
      .split('\n')
      .slice(0, MOST_LINES)
      .join('\n')
      .replace(PLACE, (place, line, column) => {
        if (!place.startsWith(script)) return place;
        // Stacks count lines and columns from 1, the source map from 0: place 10:5 is looked up as
        // 9 and 4, and an originalLine of 41 is printed as 42.
        const entry = map.findEntry(Number(line) - 1, Number(column) - 1);
        if (!('originalSource' in entry)) return place;
        return `${entry.originalSource.slice(1)}:${entry.originalLine + 1}`;
      });
  const drawn = componentStack ? `\nWhile drawing:${readable(componentStack)}` : '';
  return readable(stack ?? message ?? String(error)) + drawn;
}
