import type { Calls } from '../calls/registry';
import type { Sockets } from '../ddp/sockets';
import type { Streams } from '../ddp/streams';
import type { OfferedApp } from '../http/app-package';
import type { News } from '../live/news';
import type { User } from '../workspace/types';

/** What a domain needs to add its calls and to reach connected clients. */
export interface Services {
  calls: Calls;
  streams: Streams;
  sockets: Sockets;
  news: News;
  /** Works out anew what others see of a user's presence. */
  updatePresence: (user: User) => void;
  /** Version the server gives itself; tests may pretend another one. */
  version: () => string;
  /** The newest app on the operator's web site. */
  offeredApp: () => OfferedApp;
  /** For whoever runs the server: codes that would have been sent to somebody's phone, for example. */
  tell: (line: string) => void;
}
