import { expect, test } from 'vitest';
import { productUrl, products } from './products.ts';

test('whoever previews the application is led to the previews of the others', () => {
  const pellumo = products[1]!;
  expect(productUrl(pellumo, 'preview.vorlane.example')).toBe(pellumo.previewSite);
  expect(productUrl(pellumo, 'vorlane.example')).toBe(pellumo.site);
});
