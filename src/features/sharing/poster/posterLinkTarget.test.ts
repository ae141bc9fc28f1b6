/*
 * Checks that an address on the public site becomes its download page, while another address comes
 * back unchanged, even its bare question mark.
 */
import { expect, test } from 'vitest';
import { posterLinkTarget } from './posterLinkTarget.ts';

const site = import.meta.env.VITE_VORLANE_SITE;

test.each([
  [`${site}/share/abc?from=poster`, `${site}/download`],
  ['https://test.example/share/a%2Fb?', 'https://test.example/share/a%2Fb?'],
])('the QR code for %s leads to %s', (address, target) => {
  expect(posterLinkTarget(address)).toBe(target);
});
