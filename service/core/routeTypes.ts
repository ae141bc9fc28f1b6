import type { IncomingHttpHeaders } from 'node:http';
import type { WebSocket } from 'ws';

/** Who may ask: everyone, or only a signed-in user. */
export type Caller = 'anyone' | 'user';

/** A request as a controller sees it. */
export interface ApiRequest {
  method: string;
  /** The address below the API's base path. */
  path: string;
  headers: IncomingHttpHeaders;
  query: URLSearchParams;
  /** The JSON body as it came; an empty record when there was none. */
  body: Record<string, unknown>;
  /** What stands in the address in place of each {name} of the pattern. */
  params: Record<string, string>;
  /** The signed-in user; 0 when nobody is. */
  uid: number;
  /** As long as this holds, the caller may open the files of somebody else in whose place they read. */
  grant?: string;
  /** Tells this visitor of the site from all others, signed in or not. */
  visitor: () => string;
}

export interface Reply {
  body: object;
  /** Only the caller may read it: it is never stored. */
  isSecret?: boolean;
}

export type Route = [
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  path: string,
  caller: Caller,
  answer: (call: ApiRequest) => Reply | Promise<Reply>,
  /** Reads what the answer told, for who repeats the request: words of a conversation are kept with it alone. */
  readAgain?: (call: ApiRequest) => Reply,
];

export type SocketRoute = [
  path: string,
  subprotocol: string,
  caller: Caller,
  follow: (socket: WebSocket, call: ApiRequest) => void,
];

/** A call whose answer is a row of events. Who repeats it is not given the first answer again. */
export type EventStreamRoute = [
  method: 'POST',
  path: string,
  caller: Caller,
  follow: (call: ApiRequest) => AsyncIterable<object>,
];

/** A page of another site, for which the service stands in. It gives its HTML. */
export type ForeignPage = [path: string, draw: (call: ApiRequest) => string];
