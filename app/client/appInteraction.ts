import type { ServerCalls } from './transport';

/**
 * Tells an app on the server what the user did in its blocks. Answers what the app replied, whatever the status;
 * a success may be without words, a refusal without a reply rejects.
 */
export async function requestInteraction(
  { transport, login, fetch }: ServerCalls,
  appId: string,
  interaction: object,
): Promise<{ isRefused: boolean; reply?: unknown }> {
  // An address resolves dots, also encoded ones, and would lead elsewhere.
  if (!login || !appId || appId === '.' || appId === '..') throw new Error('No app can be asked');
  const { ok, text } = await fetch(
    `${transport.server}/api/apps/ui.interaction/${encodeURIComponent(appId)}/`,
    {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        'X-Auth-Token': login.authToken,
        'X-User-Id': login.userId,
      },
      body: JSON.stringify(interaction),
    },
  );
  try {
    return { isRefused: !ok, reply: JSON.parse(text) };
  } catch (error) {
    if (!ok) throw error;
    return { isRefused: false };
  }
}
