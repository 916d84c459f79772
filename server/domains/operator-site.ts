/*
 * Answers the app's question for the version on offer and serves two legal texts as web pages,
 * which page builds from their title, intro and sections. The calls are open.
 */
import type { Reply } from '../calls/reply';
import { packageAddress } from '../http/app-package';
import { webPage } from '../http/web-page';
import { type LegalText, privacyPolicy, userAgreement } from './legal-texts';
import type { Services } from './services';

/** The operator's own web site, which the app asks for updates and opens for the legal texts. */
export function addOperatorSite({ calls, offeredApp }: Services) {
  calls.openRest('GET /app-version.php', ({ origin }) => {
    // Asked anew at each call, so the answer follows what offeredApp gives at that moment.
    const { version, isForced, notes } = offeredApp();
    return {
      versionCode: version,
      downloadUrl: packageAddress(origin),
      forceUpdate: isForced,
      versionInfo: notes,
    };
  });
  calls.openRest('GET /assertion/user.html', () => page(userAgreement));
  calls.openRest('GET /assertion/privacy.html', () => page(privacyPolicy));
}

function page({ title, intro, sections }: LegalText): Reply {
  // Each section is a pair, turned into a heading with one paragraph under it.
  const body = sections.map(([heading, text]) => `<h2>${heading}</h2>\n<p>${text}</p>`).join('\n');
  return webPage(title, `<p class="note">${intro}</p>\n${body}`);
}
