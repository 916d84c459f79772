/**
 * The one of those that a written name begins with. Chinese text goes on after a name without a blank, so that more than
 * the name may have been taken for it.
 */
export function findNamed<Named>(
  written: string,
  all: Named[] | undefined,
  nameOf: (one: Named) => string | undefined,
): { found: Named; rest: string } | undefined {
  if (!Array.isArray(all)) return undefined;
  let longest = 0;
  let found: Named | undefined;
  for (const one of all) {
    const name = nameOf(one);
    if (!name || name.length <= longest || !written.startsWith(name)) continue;
    if (/^[\w-]|^\.\w/.test(written.slice(name.length))) continue;
    longest = name.length;
    found = one;
  }
  return found && { found, rest: written.slice(longest) };
}
