/*
 * Checks that `productUrl` chooses between a product's two sites by the host name of the page.
 */
import { expect, test } from 'vitest';
import { productUrl, products } from './products.ts';

// Both calls pass the host, so the default that reads `window.location` is not evaluated.
// 'preview.vorlane.example' starts with 'preview.' and gives `previewSite`; 'vorlane.example' does
// not and gives `site`.
test('on a preview site, links to the preview sites of the other products', () => {
  const pellumo = products[1]!;
  expect(productUrl(pellumo, 'preview.vorlane.example')).toBe(pellumo.previewSite);
  expect(productUrl(pellumo, 'vorlane.example')).toBe(pellumo.site);
});
