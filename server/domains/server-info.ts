/*
 * Answers with the version, read anew on each request, and a fixed status.
 */
import type { Services } from './services';

export function addServerInfo({ calls, version }: Services) {
  calls.openRest('GET /api/info', () => ({ version: version() }));
  calls.openRest('GET /health', () => ({ status: 'ok' }));
}
