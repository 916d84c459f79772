import { version } from '../../package.json';
import type { Reply } from '../calls/reply';
import { type LegalText, privacyPolicy, userAgreement } from './legal-texts';
import type { Services } from './services';
import { webPage } from './web-page';

/** The operator's own web site, which the app asks for updates and opens for the legal texts. */
export function addOperatorSite({ calls }: Services) {
  calls.openRest('GET /app-version.php', ({ origin }) => ({
    versionCode: version,
    downloadUrl: `${origin}/`,
    forceUpdate: false,
    versionInfo: '已是最新版本。',
  }));
  calls.openRest('GET /assertion/user.html', () => page(userAgreement));
  calls.openRest('GET /assertion/privacy.html', () => page(privacyPolicy));
}

function page({ title, intro, sections }: LegalText): Reply {
  const body = sections.map(([heading, text]) => `<h2>${heading}</h2>\n<p>${text}</p>`).join('\n');
  return webPage(title, `<p class="note">${intro}</p>\n${body}`);
}
