/** What a chat server's requests and sockets need of the device. */
export type Network = {
  /** What every request tells of the app itself. */
  headers: Readonly<Record<string, string>>;
  /** Headers go out only where the system lets an app set them. */
  openSocket(address: string, headers: Record<string, string>): WebSocket;
  /** Hears when the device has a network again, where the system tells. */
  onReturn(listener: () => void): { remove(): void };
  /** Notes that a connection was lost. The answer has calls leave those of before, which may be as dead: Android keeps them. */
  noteLoss(): () => void;
};
