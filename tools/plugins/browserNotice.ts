import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** Copies the notice for outdated browsers from its own page into the boot page, so that both have the same text. */
export const browserNotice = (): Plugin => ({
  name: 'browser-notice',
  transformIndexHtml(html) {
    const notice = readFileSync('public/unsupported-browser.html', 'utf8');
    const part = (tag: string) => notice.match(new RegExp(`<${tag}[ >].*</${tag}>`, 's'))![0];
    // On its own page, the notice links to the home page. In the copy, the link loads the current address again.
    const copy = part('main').replace('href="/"', 'href=""');
    return html.replace('</head>', `${part('style')}</head>`).replace('</body>', `${copy}</body>`);
  },
});
