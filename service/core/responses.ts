import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';

/** Time for the client to read the last events before a test cuts the connection. */
const msBeforeCut = 1000;

/** Sends events as a stream. If `most` is given, a test wants the connection to be cut after this many events. */
export async function sendEvents(
  response: ServerResponse,
  events: Iterable<object> | AsyncIterable<object>,
  most = Infinity,
) {
  response.writeHead(200, { 'Content-Type': 'text/event-stream' });
  let sent = 0;
  for await (const event of events) {
    if (sent === most) {
      await wait(msBeforeCut);
      response.destroy();
    }
    if (response.destroyed) return;
    sent += 1;
    response.write(`data: ${JSON.stringify(event)}\n\n`);
  }
  response.end();
}

/** Sends a page that loads nothing else, and that no other page can embed. */
export function sendPage(response: ServerResponse, html: string) {
  response
    .writeHead(200, {
      'Content-Type': 'text/html; charset=utf-8',
      'Content-Security-Policy':
        "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'",
      'Referrer-Policy': 'no-referrer',
    })
    .end(html);
}

/** Sends a JSON body. */
export function send(response: ServerResponse, body: object, status = 200) {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));
}
