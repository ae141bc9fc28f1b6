import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** Copies the notice for outdated browsers from its own page into the boot page, so that both have the same text. */
export const browserNotice = (): Plugin => ({
  name: 'browser-notice',
  // Unit tests would find the hidden words of the notice in their pages.
  apply: (_config, { mode }) => mode !== 'test',
  transformIndexHtml(html) {
    const notice = readFileSync('public/unsupported-browser.html', 'utf8');
    const part = (tag: string) => notice.match(new RegExp(`<${tag}[ >].*</${tag}>`, 's'))![0];
    // On its own page, the notice links to the home page. In the copy, its links load the current address again.
    const copy = part('main').replaceAll('href="/"', 'href=""');
    return html.replace('</head>', `${part('style')}</head>`).replace('</body>', `${copy}</body>`);
  },
});
