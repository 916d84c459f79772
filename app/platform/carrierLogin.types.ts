import type { Subscription } from './system.types';

/** How the carrier's own page looks. The service reads more fields than the ones named here. */
export type AuthorizationPage = { navTitle: string; loginBtnText: string; [field: string]: unknown };

/** Outcome of a login. With the code of success, `content` is the token to hand to the chat server. */
export type CarrierLoginEvent = { code: number; content?: string };

/**
 * One-click login with the phone's own number, as a mobile carrier's service offers it. The steps are called
 * in this order. Neither the number nor the token may reach a log.
 */
export type CarrierLogin = {
  configure(page: AuthorizationPage): void;
  initialise(timeout: number): Promise<{ code: number }>;
  clearPreLoginCache(): void;
  /** Fetches the phone's number from the carrier. */
  preLogin(timeout: number): Promise<{ code: number }>;
  /** Opens the carrier's page; the outcome comes as a "login" event. */
  login(): void;
  addListener(event: 'login', listener: (event: CarrierLoginEvent) => void): Subscription;
};
