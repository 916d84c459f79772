import type { Calls } from '../calls/registry';
import type { Sockets } from '../ddp/sockets';
import type { Streams } from '../ddp/streams';

/** What a domain needs to add its calls and to reach connected clients. */
export interface Services {
  calls: Calls;
  streams: Streams;
  sockets: Sockets;
  /** Version the server gives itself; tests may pretend another one. */
  version: () => string;
}
