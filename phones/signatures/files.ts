/*
 * Lists the wanted files below a folder as one flat list, passing over node_modules, build and
 * folders whose names begin with two underscores.
 */
import { readdirSync } from 'node:fs';
import path from 'node:path';

export function listFiles(folder: string, isWanted: (file: string) => boolean): string[] {
  return readdirSync(folder, { withFileTypes: true }).flatMap((entry) => {
    const file = path.join(folder, entry.name);
    if (entry.isDirectory()) {
      return /^(node_modules|build|__.*)$/.test(entry.name) ? [] : listFiles(file, isWanted);
    }
    return isWanted(file) ? [file] : [];
  });
}
