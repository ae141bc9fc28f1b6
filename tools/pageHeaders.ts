import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const inlineScripts = /<script(?![^>]*\ssrc=)[^>]*>([^]*?)<\/script>/g;

/** Files that the service hands out may be anywhere; on the machine of a local service they need no certificate. */
const elsewhere = 'https: http://localhost:* http://127.0.0.1:*';

/** What the pages may load and do. Scripts run only if they are the client's own. */
const policy = (scripts: string[]): string =>
  Object.entries({
    'default-src': "'self'",
    'script-src': ["'self'", ...scripts].join(' '),
    // Components place what they show.
    'style-src': "'self' 'unsafe-inline'",
    'font-src': "'self' data:",
    'img-src': `'self' data: blob: ${elsewhere}`,
    'media-src': `'self' data: blob: ${elsewhere}`,
    'connect-src': `'self' data: blob: wss: ws://localhost:* ws://127.0.0.1:* ${elsewhere}`,
    'worker-src': "'self' blob:",
    'frame-src': "'self' blob:",
    'object-src': "'self' blob:",
    'base-uri': "'none'",
    'form-action': "'self'",
    'frame-ancestors': "'self'",
  })
    .map(([kind, sources]) => `${kind} ${sources}`)
    .join('; ');

/** Writes down the headers with which the pages of a build are to be served, whoever serves them. */
export function pageHeaders(): Plugin {
  let wechatScript: string;
  return {
    name: 'page-headers',
    apply: 'build',
    configResolved({ env }) {
      wechatScript = env.VITE_WECHAT_SCRIPT_URL;
    },
    writeBundle({ dir }) {
      const pages = readdirSync(dir!).filter((file) => file.endsWith('.html'));
      const hashes = pages.flatMap((page) =>
        [...readFileSync(join(dir!, page), 'utf8').matchAll(inlineScripts)].map(
          ([, script]) => `'sha256-${createHash('sha256').update(script!).digest('base64')}'`,
        ),
      );
      const headers = {
        'Content-Security-Policy': policy([...hashes, wechatScript]),
        'Referrer-Policy': 'no-referrer',
      };
      writeFileSync(join(dir!, 'headers.json'), `${JSON.stringify(headers, null, 2)}\n`);
    },
  };
}
