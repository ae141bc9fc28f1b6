import { createReadStream, openSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';

interface GivenFile {
  path: string;
  size: number;
  /** Another one at each reading: there is no rest of the one before. */
  isChanging?: boolean;
}

/** Answers with a file, or with the part of it that is asked for. False, unanswered, where the file has no such part. */
export async function sendFile(
  { path, size, isChanging = false }: GivenFile,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  const range = isChanging ? null : /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
  const [, from, to] = range ?? [];
  // "bytes=-500" asks for the last 500 bytes.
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
    // Opened at once, it can be read to its end although another one takes its place.
    const content = createReadStream('', { fd: openSync(path, 'r'), start, end });
    // A player that jumps breaks off what it was reading, or leaves before it begins.
    await pipeline(content, response).catch(() => content.destroy());
  }
  return true;
}
