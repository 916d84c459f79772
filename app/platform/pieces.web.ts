import type { AreReplaced } from './pieces.types';

/** The script that all others belong to, named after its content. */
const MAIN_SCRIPT = /\/_expo\/[\w/]+\/index-\w+\.js/;

/** Somebody waits for the answer. */
const PATIENCE = 5000;

export const areReplaced: AreReplaced = async () => {
  try {
    const answer = await fetch('/', { cache: 'no-cache', signal: AbortSignal.timeout(PATIENCE) });
    const [present] = (answer.ok && MAIN_SCRIPT.exec(await answer.text())) || [];
    return !!present && !document.querySelector(`script[src="${present}"]`);
  } catch {
    return false;
  }
};
