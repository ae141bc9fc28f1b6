/*
 * Turns HTTP upgrade requests into websockets and hands each to the `follow` function registered
 * for its path. `open` checks path, protocol and caller before the handshake, so a refusal is
 * thrown while the connection is not yet a websocket.
 */
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import { identify } from './api.ts';
import type { Asked, Stream } from './calls.ts';
import { guard } from './frames.ts';
import { Refusal } from './refusal.ts';
import { Routes } from './routes.ts';
import type { State } from './state.ts';

/** Opens the websockets that the families of resources registered. */
export class Streams {
  readonly #routes: Routes<Stream>;
  readonly #server = new WebSocketServer({
    noServer: true,
    // `open` has already compared the whole header with the one protocol of the route, so the
    // first offer is the right one.
    handleProtocols: ([protocol]) => protocol!,
  });

  constructor(
    private readonly state: State,
    streams: Stream[],
  ) {
    this.#routes = new Routes(streams.map((stream) => [stream[0], stream] as const));
  }

  open(
    request: IncomingMessage,
    connection: Duplex,
    head: Buffer,
    asked: Asked,
    closeCode?: number,
  ) {
    const route = this.#routes.find(asked.path);
    const protocol = request.headers['sec-websocket-protocol'];
    if (!route || route.entry[1] !== protocol) {
      console.warn(`Not known here: websocket ${asked.path} ${protocol}`);
      throw new Refusal(404, 'UNKNOWN_ADDRESS', `${asked.path} is not known here`);
    }
    const [, , caller, follow] = route.entry;
    // Browsers cannot set an Authorization header on a websocket, hence the token in the query.
    const uid = identify(this.state, caller, asked, asked.query.get('access_token'));
    this.#server.handleUpgrade(request, connection, head, (socket) => {
      // Without a listener, Node would throw the error event as an exception.
      socket.on('error', console.error);
      // Closes only after the handshake, because a close code needs an open websocket to travel
      // on.
      if (closeCode) socket.close(closeCode);
      else void guard(socket, () => follow(socket, { ...asked, params: route.params, uid }));
    });
  }

  /** Ends all websockets: with that code, or as a lost connection does. */
  close(code?: number) {
    for (const socket of this.#server.clients) {
      if (code) socket.close(code);
      else socket.terminate();
    }
  }
}
