import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { sendFile } from './sendFile.ts';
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
/** Paths that never lead to a page of the client, even if the service has no route for them. */
const notPages = /^\/(api|__\w+)(\/|$)/;
const compressible = /text|json|javascript|svg|wasm/;
// The highest quality would make files 10% smaller, but delay the first page by a second.
const params = { [constants.BROTLI_PARAM_QUALITY]: 6 };
const encodings = {
  br: (text: Buffer) => promisify(brotliCompress)(text, { params }),
  gzip: promisify<Buffer, Buffer>(gzip),
};

const sharedMoment = /^\/share\/([^/]+)\/?$/;

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

/** Writes a title into the page. Programs that show a preview of a link don't run the page's scripts. */
function withTitle(page: string, title: string): string {
  const text = title.replaceAll(/[&<>"]/g, (sign) => escapes[sign]!);
  const tags = `<title>${text}</title>\n    <meta property="og:title" content="${text}" />`;
  return page.replace(/<title>.*?<\/title>/, () => tags);
}

/** Serves the built client. `titleOf` returns the title of a shared moment for the token in its link. */
export function serveFiles(folder: string, titleOf: (token: string) => string | undefined) {
  const compressed = new Map<string, Promise<Buffer>>();

  async function answer(request: IncomingMessage, response: ServerResponse) {
    // A parsed URL contains no `..`, so this path is always inside the folder.
    const path = addressOf(request).pathname;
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
      const listed = await readFile(join(folder, 'headers.json'), 'utf8');
      const headers = JSON.parse(listed) as Record<string, Record<string, string>>;
      const key = headers[name] ? name : sharedMoment.test(path) ? '/share/*' : '*';
      response.setHeaders(new Map(Object.entries(headers[key]!)));
    }
    response.setHeader(
      'Cache-Control',
      name.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    );
    if (!compressible.test(type)) {
      const sentFile = { path: file, size: found.size };
      if (!(await sendFile(sentFile, request, response))) response.writeHead(416).end();
      return;
    }
    const accepted = String(request.headers['accept-encoding']);
    const encoding = (['br', 'gzip'] as const).find((each) => accepted.includes(each));
    const [, token] = sharedMoment.exec(path) ?? [];
    const title = token && titleOf(token);
    const read = async () =>
      title ? Buffer.from(withTitle(await readFile(file, 'utf8'), title)) : readFile(file);
    if (!encoding) {
      response.end(await read());
      return;
    }
    const version = `${encoding} ${found.mtimeMs} ${file}`;
    const cachedBody = title ? undefined : compressed.get(version);
    const body = cachedBody ?? read().then((text) => encodings[encoding](text));
    if (!title) compressed.set(version, body);
    response.setHeader('Content-Encoding', encoding).setHeader('Vary', 'Accept-Encoding');
    response.end(await body);
  }

  return { answer, close: () => Promise.resolve() };
}
