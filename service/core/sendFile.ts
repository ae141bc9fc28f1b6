import { createReadStream, openSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';

/** Sends a file, or the requested range of it. */
export async function sendFile(
  path: string,
  size: number,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
  const [, from, to] = range ?? [];
  // "bytes=-500" requests the last 500 bytes.
  const start = from ? Number(from) : to ? Math.max(0, size - Number(to)) : 0;
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  if (range && start > end) {
    response.setHeader('Content-Range', `bytes */${size}`).writeHead(416).end();
    return;
  }
  response.setHeader('Accept-Ranges', 'bytes').setHeader('Content-Length', end - start + 1);
  if (range) response.setHeader('Content-Range', `bytes ${start}-${end}/${size}`);
  response.writeHead(range ? 206 : 200);
  if (request.method === 'HEAD' || size === 0) response.end();
  else {
    // Open the file at once, so that it can be read to its end even if it is replaced.
    const content = createReadStream('', { fd: openSync(path, 'r'), start, end });
    // When the user seeks, the player closes the connection, sometimes before the response begins.
    await pipeline(content, response).catch(() => content.destroy());
  }
}
