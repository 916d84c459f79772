import type { AreReplaced } from './pieces.types';

/** The script that all others belong to, named after its content. */
const MAIN_SCRIPT = /\/_expo\/[\w/]+\/index-\w+\.js/;

/** Somebody waits for the answer. */
const PATIENCE = 5000;

/**
 * Those that came as no script, as while an update is being copied. The loader takes them for loaded, and the browser keeps
 * them for the next start too.
 */
const broken = new Set<string>();
window.addEventListener('error', ({ error, filename }) => {
  if (error instanceof SyntaxError && filename.startsWith(`${window.location.origin}/_expo/`))
    broken.add(filename);
});

async function isRenewed(piece: string) {
  const answer = await fetch(piece, { cache: 'reload', signal: AbortSignal.timeout(PATIENCE) });
  await answer.text();
  return answer.ok;
}

export const areReplaced: AreReplaced = async () => {
  try {
    if (broken.size) return (await Promise.all([...broken].map(isRenewed))).every(Boolean);
    const answer = await fetch('/', { cache: 'no-cache', signal: AbortSignal.timeout(PATIENCE) });
    const [present] = (answer.ok && MAIN_SCRIPT.exec(await answer.text())) || [];
    return !!present && !document.querySelector(`script[src="${present}"]`);
  } catch {
    return false;
  }
};
