/*
 * Maps a seed's name to the function that builds its workspace; nothing is built until the caller
 * runs that function.
 */
import type { Workspace } from '../workspace/workspace';
import { plantDemo } from './demo';
import { plantEmpty } from './empty';
import { plantLarge } from './large';

const seeds: Record<string, () => Workspace> = { demo: plantDemo, empty: plantEmpty, large: plantLarge };

export function findSeed(name: string): () => Workspace {
  // Keeps inherited names such as toString from passing as seeds.
  const seed = Object.hasOwn(seeds, name) ? seeds[name] : undefined;
  if (!seed) throw new Error(`There is no seed "${name}", only ${Object.keys(seeds).join(', ')}`);
  return seed;
}
