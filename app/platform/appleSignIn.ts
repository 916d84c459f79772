/*
 * Looks the native module up by its name at each call, not on import, so the code loads on systems
 * without it too.
 */
import { requireOptionalNativeModule } from 'expo';

type AppleCredential = { fullName: object | null; email: string | null; identityToken: string | null };
type NativeModule = {
  requestAsync(options: { requestedScopes: number[]; requestedOperation: number }): Promise<AppleCredential>;
};

const FULL_NAME = 0;
const EMAIL = 1;
const LOG_IN = 1;

/** Apple's own login, which only its systems have. Rejects when the user turns back. */
export async function signInWithApple(): Promise<AppleCredential> {
  // Answers null instead of throwing where the module is absent.
  const native = requireOptionalNativeModule<NativeModule>('ExpoAppleAuthentication');
  if (!native) throw new Error('This system has no Sign in with Apple');
  const options = { requestedScopes: [FULL_NAME, EMAIL], requestedOperation: LOG_IN };
  // Apple gives name and email only at the user's first consent; later logins bring null for both.
  const { fullName, email, identityToken } = await native.requestAsync(options);
  return { fullName, email, identityToken };
}
