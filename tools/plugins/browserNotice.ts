import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** Puts the notice for old browsers, a page of its own, into the boot page too: both always say the same. */
export const browserNotice = (): Plugin => ({
  name: 'browser-notice',
  transformIndexHtml(html) {
    const notice = readFileSync('public/unsupported-browser.html', 'utf8');
    const part = (tag: string) => notice.match(new RegExp(`<${tag}[ >].*</${tag}>`, 's'))![0];
    // The page itself leads to the start, its copy to where the visitor is.
    const copy = part('main').replace('href="/"', 'href=""');
    return html.replace('</head>', `${part('style')}</head>`).replace('</body>', `${copy}</body>`);
  },
});
