import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { framePolicy } from '../../src/ui/common/contentSecurityPolicy.ts';

const inlineScripts = /<script(?![^>]*\ssrc=)[^>]*>([^]*?)<\/script>/g;

/** Whom the pages of a build may send data to, beside the site that serves them. */
const partners = (env: Record<string, string>): string[] =>
  [
    env.VITE_API_ORIGIN,
    env.VITE_API_ORIGIN?.replace(/^http/, 'ws'),
    env.VITE_SITE_ORIGIN,
    env.VITE_PROFILE_IMAGE_ORIGIN,
    env.VITE_FILE_ORIGINS,
    env.VITE_LIVE_ORIGINS,
  ].flatMap((origin) => origin || []);

/** What the pages may load and do. Scripts run only if they are the client's own. */
const policy = (scripts: string[], connections: string[]): string =>
  Object.entries({
    'default-src': "'self'",
    'script-src': ["'self'", ...scripts].join(' '),
    // Components place what they show.
    'style-src': "'self' 'unsafe-inline'",
    'font-src': "'self' data:",
    // Pictures and sounds that the service hands out may be anywhere.
    'img-src': "'self' data: blob: https:",
    'media-src': "'self' data: blob: https:",
    'connect-src': ["'self' data: blob:", ...connections].join(' '),
    'worker-src': "'self' blob:",
    'frame-src': "'self' blob:",
    'object-src': "'self' blob:",
    'base-uri': "'none'",
    'form-action': "'self'",
    'frame-ancestors': "'self'",
  })
    .map(([kind, sources]) => `${kind} ${sources}`)
    .join('; ');

/** Holds pages that the assistant wrote: whatever they do, it is not done in the name of the application. */
const frame = 'artifact.html';

/** Writes down the headers with which the pages of a build are to be served, whoever serves them. */
export function pageHeaders(): Plugin {
  let partnerScripts: string[];
  let connections: string[];
  return {
    name: 'page-headers',
    apply: 'build',
    configResolved({ env }) {
      partnerScripts = [env.VITE_WECHAT_SCRIPT_URL, env.VITE_PUSH_SCRIPT_URL].flatMap(
        (address) => address || [],
      );
      connections = partners(env);
    },
    writeBundle({ dir }) {
      const pages = readdirSync(dir!).filter((file) => file.endsWith('.html') && file !== frame);
      const hashes = pages.flatMap((page) =>
        [...readFileSync(join(dir!, page), 'utf8').matchAll(inlineScripts)].map(
          ([, script]) => `'sha256-${createHash('sha256').update(script!).digest('base64')}'`,
        ),
      );
      const headersFor = (contentPolicy: string) => ({
        'Content-Security-Policy': contentPolicy,
        'Referrer-Policy': 'no-referrer',
      });
      const own = headersFor(policy([...hashes, ...partnerScripts], connections));
      const headers = {
        '*': own,
        // A link is for those who were sent it, not for whoever searches.
        '/share/*': { ...own, 'X-Robots-Tag': 'noindex' },
        [`/${frame}`]: {
          ...headersFor(`sandbox allow-scripts; frame-ancestors 'self'; ${framePolicy}`),
          // The policy leaves open what goes from browser to browser, and to where a page moves on.
          'Connection-Allowlist': '()',
        },
      };
      writeFileSync(join(dir!, 'headers.json'), `${JSON.stringify(headers, null, 2)}\n`);
    },
  };
}
