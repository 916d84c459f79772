/** What came along with a notification, as the server packed it. */
export type PushData = Record<string, unknown>;

export type Push = {
  /**
   * Hears of each notification that the user opens. Answers the one that opened the app, if one did. Android starts the
   * screens anew with another font size or language: only the latest listener is told.
   */
  start(onOpened: (data: PushData) => void): Promise<PushData | undefined>;
  /**
   * What a server needs to reach this device; nothing where no notifications come. The system may first ask the user, and
   * shows the notifications in its settings under the given name.
   */
  requestToken(channelName: string): Promise<string | undefined>;
  /** Hears of each token that the system reports, also of those that were asked for. The former one reaches this device no more. */
  onToken(listener: (token: string) => void): void;
  /**
   * Takes away all notifications that are shown, and has no more come until a token is asked for again. Of that some systems
   * have to tell their maker, and reject without a network.
   */
  stop(): Promise<void>;
  /** Takes the number off the app's icon, which a server may have sent with a notification. */
  resetBadge(): void;
};
