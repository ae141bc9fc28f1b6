import { createReadStream, openSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';

interface GivenFile {
  path: string;
  size: number;
  /**
   * Set when the file is replaced regularly. Requested ranges are then ignored, because they may refer to an earlier
   * version.
   */
  isChanging?: boolean;
}

/**
 * Sends a file, or the requested range of it. Returns false without sending a response if the file has no such range.
 */
export async function sendFile(
  { path, size, isChanging = false }: GivenFile,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  const range = isChanging ? null : /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
  const [, from, to] = range ?? [];
  // "bytes=-500" requests the last 500 bytes.
  const start = from ? Number(from) : to ? Math.max(0, size - Number(to)) : 0;
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  if (range && start > end) {
    response.setHeader('Content-Range', `bytes */${size}`);
    return false;
  }
  response
    .setHeader('Accept-Ranges', isChanging ? 'none' : 'bytes')
    .setHeader('Content-Length', end - start + 1);
  if (range) response.setHeader('Content-Range', `bytes ${start}-${end}/${size}`);
  response.writeHead(range ? 206 : 200);
  if (request.method === 'HEAD' || size === 0) response.end();
  else {
    // Open the file at once, so that it can be read to its end even if it is replaced.
    const content = createReadStream('', { fd: openSync(path, 'r'), start, end });
    // When the user seeks, the player closes the connection, sometimes before the response begins.
    await pipeline(content, response).catch(() => content.destroy());
  }
  return true;
}
