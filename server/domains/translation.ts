/*
 * Lets members set automatic translation for a room and have single messages translated. Each call
 * first passes `requireAllowed`, then changes the subscription or the message in place and, where
 * it changed something, announces it through `news`.
 */
import { joinedRoom, readableRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { asRecord } from '../calls/params';
import { addTranslations, languages } from '../workspace/translations';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

export function addTranslation({ calls, news }: Services) {
  calls.method('autoTranslate.getSupportedLanguages', ({ workspace, user }) => {
    requireAllowed(workspace, user);
    return languages;
  });

  /** Whether and into what a member has a room translated. */
  calls.method('autoTranslate.saveSettings', ({ workspace, user }, rid, field, value, options) => {
    requireAllowed(workspace, user);
    const { subscription } = joinedRoom(workspace, user, rid);
    if (field === 'autoTranslate') {
      // Only the text "1" switches it on; the boolean true or the number 1 switches it off.
      subscription.autoTranslate = value === '1';
      if (subscription.autoTranslate) {
        // A language chosen earlier stays. Otherwise the client's default counts, and then the
        // user's own language.
        subscription.autoTranslateLanguage ??= String(asRecord(options).defaultLanguage ?? user.language);
      }
    } else if (field === 'autoTranslateLanguage') subscription.autoTranslateLanguage = String(value);
    else throw new CallError('error-invalid-settings', 'Invalid settings field');
    // An unknown field has thrown by now, so nothing is announced for it.
    news.subscription(subscription);
    return true;
  });

  /** Everybody in the room gets the translation. */
  calls.method('autoTranslate.translateMessage', ({ workspace, user }, given, language) => {
    requireAllowed(workspace, user);
    const message = workspace.messages.get(String(asRecord(given)._id));
    if (!message) throw new CallError('error-invalid-message', 'The message does not exist');
    readableRoom(workspace, user, message.rid);
    // Writes into the stored message, so it must come before the announcement.
    addTranslations(message, String(language));
    news.message(message);
  });
}

function requireAllowed({ settings, permissions }: Workspace, user: User) {
  const isOn = settings.get('AutoTranslate_Enabled')?.value;
  // Both the setting and the permission are needed, and a missing setting counts as off.
  if (!isOn || !permissions.allows('auto-translate', user)) throw notAllowed('Auto-Translate is not allowed');
}
