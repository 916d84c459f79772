import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { TOKEN_KEY } from '@/lib/storageKeys';
import type { SqliteConnection } from '@/platform/sqlite/driver.types';

/** Early releases kept the login token in the database: it moves to the encrypted store. */
export async function moveLoginTokens(connection: SqliteConnection): Promise<void> {
  const users = await connection.run(`select "id", "token" from "users" where "token" is not null`);
  for (const { id, token } of users) {
    try {
      const key = `${TOKEN_KEY}-${id}`;
      if (token && !(await PreferenceStore.getStringAsync(key))) {
        await PreferenceStore.setStringAsync(key, String(token));
      }
      await connection.run(`update "users" set "token" = null where "id" = ?`, [id!]);
    } catch (error) {
      // Better a token in the old place until the next start than a user logged out.
      logError(error);
    }
  }
}
