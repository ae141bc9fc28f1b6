/*
 * Matches an upgrade request to a route and identifies the caller before the handshake, so that a
 * failure up to then is thrown to whoever called `open`. Once the websocket exists, the route's
 * own function takes over, and its failures go through `guard`, which closes the socket instead.
 */
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import { identify } from './api.ts';
import { HttpError } from './httpError.ts';
import { RouteMatcher } from './routeMatcher.ts';
import type { ApiRequest, SocketRoute } from './routeTypes.ts';
import { guard } from './socketMessages.ts';
import type { State } from './state.ts';

/** Accepts the websockets of all controllers. */
export class SocketServer {
  readonly #routes: RouteMatcher<SocketRoute>;
  readonly #server = new WebSocketServer({
    noServer: true,
    handleProtocols: ([protocol]) => protocol!,
  });

  constructor(
    private readonly state: State,
    streams: SocketRoute[],
  ) {
    this.#routes = new RouteMatcher(streams.map((stream) => [stream[0], stream] as const));
  }

  open(
    request: IncomingMessage,
    connection: Duplex,
    head: Buffer,
    call: ApiRequest,
    closeCode?: number,
  ) {
    const route = this.#routes.find(call.path);
    const protocol = request.headers['sec-websocket-protocol'];
    // The header is compared as a whole, so a client that offers a list such as “a, b” doesn't
    // match a route for “a”.
    if (!route || route.entry[1] !== protocol) {
      console.warn(`Unknown websocket: ${call.path} ${protocol}`);
      throw new HttpError(404, 'UNKNOWN_ADDRESS', `The service has no websocket ${call.path}`);
    }
    const [, , caller, openSocket] = route.entry;
    const uid = identify(this.state, caller, call.query.get('access_token'));
    this.#server.handleUpgrade(request, connection, head, (socket) => {
      // Without a listener, Node.js would throw the socket's error as an uncaught exception.
      socket.on('error', console.error);
      // A close code can only be sent after the handshake, so even an unwanted websocket is opened
      // first.
      if (closeCode) socket.close(closeCode);
      else void guard(socket, () => openSocket(socket, { ...call, params: route.params, uid }));
    });
  }

  /** Closes all websockets. Without a code, clients see a lost connection. */
  close(code?: number) {
    for (const socket of this.#server.clients) {
      if (code) socket.close(code);
      else socket.terminate();
    }
  }
}
