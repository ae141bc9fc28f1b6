import type { IncomingHttpHeaders } from 'node:http';
import type { WebSocket } from 'ws';

/**
 * Who may send a request: everybody, or only signed-in users. With `editor`, signed-in users may also change the
 * moments of other members if they are editors of the same project.
 */
export type Caller = 'anyone' | 'user' | 'editor';

/** A request as controllers get it. */
export interface ApiRequest {
  method: string;
  /** The path without the API's base path. */
  path: string;
  headers: IncomingHttpHeaders;
  query: URLSearchParams;
  /** The JSON body, or an empty object if there is none. */
  body: Record<string, unknown>;
  /** The values for each {name} in the path of the route. */
  params: Record<string, string>;
  /** The id of the signed-in user, or 0 for a guest. */
  uid: number;
  /**
   * Set when a member of a project reads another user's data, or changes it as an editor. `uid` is then the id of the
   * other user. The text names the check that allows this access (see `grants.ts`).
   */
  grant?: string;
  /** Returns an id for the browser that sends the request, whether its user is signed in or not. */
  visitor: () => string;
}

export interface Reply {
  body: object;
}

export type Route = [
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  path: string,
  caller: Caller,
  answer: (call: ApiRequest) => Reply | Promise<Reply>,
];

export type SocketRoute = [
  path: string,
  subprotocol: string,
  caller: Caller,
  follow: (socket: WebSocket, call: ApiRequest) => void,
];

/** A request that is answered with a stream of events. The API stores no response for it. */
export type EventStreamRoute = [
  method: 'POST',
  path: string,
  caller: Caller,
  follow: (call: ApiRequest) => AsyncIterable<object>,
];

/** A page of another site that the service imitates. `draw` returns its HTML. */
export type ForeignPage = [path: string, draw: (call: ApiRequest) => string];
