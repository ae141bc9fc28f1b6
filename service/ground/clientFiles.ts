/*
 * Answers requests for the built client from one folder. `answer` maps an address to a file,
 * responds with 404 where there is none to serve, sets the headers, and compresses texts for
 * browsers that accept it. The compressed bytes stay in a map that the requests to one
 * `serveFiles` result share.
 */
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { addressOf } from './readRequest.ts';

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
/** Addresses that are no pages, also where nothing answers them. */
const notPages = /^\/(api|__\w+)(\/|$)/;
const compressible = /text|json|javascript|svg|wasm/;
// The highest quality saves a tenth more, but lets the first page wait for a second.
const params = { [constants.BROTLI_PARAM_QUALITY]: 6 };
const encodings = {
  br: (text: Buffer) => promisify(brotliCompress)(text, { params }),
  gzip: promisify<Buffer, Buffer>(gzip),
};

/** Serves the built client; every address that is no file is a page of it. */
export function serveFiles(folder: string) {
  const compressed = new Map<string, Promise<Buffer>>();

  async function answer(request: IncomingMessage, response: ServerResponse) {
    // A parsed address holds no step upwards, so it never leaves the folder.
    const path = addressOf(request).pathname;
    // `/moments/1` has no known extension, so it gives `index.html`, while `/assets/a.js` keeps
    // its name. An address such as `/a.xyz` counts as a page as well.
    const name = extname(path) in types ? path : '/index.html';
    const file = join(folder, name);
    const isRead = request.method === 'GET' || request.method === 'HEAD';
    const found = isRead && !notPages.test(path) && (await stat(file).catch(() => undefined));
    if (!found || !found.isFile()) {
      response.writeHead(404, { 'Content-Type': 'text/plain' }).end('Not found');
      return;
    }
    const type = types[extname(file)]!;
    response.setHeader('Content-Type', type);
    response.setHeader('X-Content-Type-Options', 'nosniff');
    if (extname(file) === '.html') {
      // Is read again for each page, so changed headers apply without a restart. A page without an
      // entry of its own gets the headers under `*`.
      const listed = await readFile(join(folder, 'headers.json'), 'utf8');
      const headers = JSON.parse(listed) as Record<string, Record<string, string>>;
      response.setHeaders(new Map(Object.entries(headers[name] ?? headers['*']!)));
    }
    response.setHeader(
      'Cache-Control',
      name.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    );
    // A missing header becomes the text `undefined`, which names no encoding, so the file goes out
    // as it is.
    const accepted = String(request.headers['accept-encoding']);
    const encoding = (['br', 'gzip'] as const).find((each) => accepted.includes(each));
    if (!encoding || !compressible.test(type)) {
      response.end(await readFile(file));
      return;
    }
    // The modification time is part of the key, so a rebuilt file is compressed anew. The map
    // holds promises, so requests that arrive during a compression wait for the same one.
    const version = `${encoding} ${found.mtimeMs} ${file}`;
    const body =
      compressed.get(version) ?? readFile(file).then((text) => encodings[encoding](text));
    compressed.set(version, body);
    response.setHeader('Content-Encoding', encoding).setHeader('Vary', 'Accept-Encoding');
    response.end(await body);
  }

  return { answer, close: () => Promise.resolve() };
}
