import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { framePolicy } from '../../src/ui/common/contentSecurityPolicy.ts';

const inlineScripts = /<script(?![^>]*\ssrc=)[^>]*>([^]*?)<\/script>/g;

/** Returns the origins to which the pages may send requests, in addition to their own. */
const partners = (env: Record<string, string>): string[] =>
  [
    env.VITE_API_ORIGIN,
    env.VITE_API_ORIGIN?.replace(/^http/, 'ws'),
    env.VITE_SITE_ORIGIN,
    env.VITE_PROFILE_IMAGE_ORIGIN,
    env.VITE_FILE_ORIGINS,
    env.VITE_LIVE_ORIGINS,
  ].flatMap((origin) => origin || []);

/** Returns the content security policy for the pages. Only the client's own scripts and those given here may run. */
const policy = (scripts: string[], connections: string[]): string =>
  Object.entries({
    'default-src': "'self'",
    'script-src': ["'self'", ...scripts].join(' '),
    // Components position elements with inline styles.
    'style-src': "'self' 'unsafe-inline'",
    'font-src': "'self' data:",
    // The service may return addresses of pictures and sound on any server.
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

/**
 * The page that shows HTML written by the assistant. Its policy is different, so that scripts in this HTML can't act on
 * behalf of the application.
 */
const frame = 'artifact.html';

/** Writes the HTTP headers for the pages of a build into `headers.json`, so that every server can send them. */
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
        // Search engines must not list shared links.
        '/share/*': { ...own, 'X-Robots-Tag': 'noindex' },
        [`/${frame}`]: {
          ...headersFor(`sandbox allow-scripts; frame-ancestors 'self'; ${framePolicy}`),
          // The content security policy doesn't restrict WebRTC connections and navigation, but this header does.
          'Connection-Allowlist': '()',
        },
      };
      writeFileSync(join(dir!, 'headers.json'), `${JSON.stringify(headers, null, 2)}\n`);
    },
  };
}
