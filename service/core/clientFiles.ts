/*
 * Answers requests for the built client from one folder. A path with a listed extension names a
 * file, and any other path, such as `/` or `/a/b`, gets `/index.html`. HTML answers also take
 * headers from `headers.json` before `sendFile` sends the content.
 */
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import { addressOf } from './readRequest.ts';
import { sendFile } from './sendFile.ts';

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.md': 'text/markdown; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};
/** Paths that never lead to a page of the client, even if the service has no route for them. */
const notPages = /^\/(api|__\w+)(\/|$)/;

/**
 * Matches `/share/abc` and `/share/abc/`, but neither `/share` nor `/share/abc/d`.
 */
const sharedMoment = /^\/share\/[^/]+\/?$/;

/** Serves the built client. */
export function serveFiles(folder: string) {
  async function answer(request: IncomingMessage, response: ServerResponse) {
    // A parsed URL contains no `..`, so this path is always inside the folder.
    const path = addressOf(request).pathname;
    const name = extname(path) in types ? path : '/index.html';
    const file = join(folder, name);
    const isRead = request.method === 'GET' || request.method === 'HEAD';
    // The disk is asked only for reads of allowed paths. A failed `stat` counts as not found, so a
    // missing `/a.png` gets a 404 instead of the page.
    const found = isRead && !notPages.test(path) && (await stat(file).catch(() => undefined));
    if (!found || !found.isFile()) {
      response.writeHead(404, { 'Content-Type': 'text/plain' }).end('Not found');
      return;
    }
    response.setHeader('Content-Type', types[extname(file)]!);
    response.setHeader('X-Content-Type-Options', 'nosniff');
    if (extname(file) === '.html') {
      const listed = await readFile(join(folder, 'headers.json'), 'utf8');
      const headers = JSON.parse(listed) as Record<string, Record<string, string>>;
      const key = headers[name] ? name : sharedMoment.test(path) ? '/share/*' : '*';
      response.setHeaders(new Map(Object.entries(headers[key]!)));
    }
    // `no-cache` makes browsers ask again before each reuse, while files in `/assets/` are kept
    // for a year unasked.
    response.setHeader(
      'Cache-Control',
      name.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    );
    await sendFile(file, found.size, request, response);
  }

  return { answer, close: () => Promise.resolve() };
}
