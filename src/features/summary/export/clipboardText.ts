/*
 * Builds the HTML pieces for the clipboard. Plain text must enter through `element`, which escapes
 * it, while `tagged` and `page` insert finished HTML unchanged.
 */
import { hanFonts } from '#i18n/hanFonts.ts';

/** Inline styles for headings, beginning with the first level. */
export const headingStyles = [
  'font-size:24px;line-height:1.35;margin:0 0 18px;font-weight:700',
  'font-size:20px;line-height:1.4;margin:24px 0 12px;font-weight:700',
  'font-size:17px;line-height:1.45;margin:18px 0 8px;font-weight:700',
];

/**
 * The ampersand must come first, or `<` would end up as `&amp;lt;`. Quotation marks stay, so
 * attribute values need more.
 */
export const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

export const tagged = (tag: string, style: string, html: string): string =>
  `<${tag} style="${style}">${html}</${tag}>`;

export const element = (tag: string, style: string, text: string): string =>
  tagged(tag, style, escapeHtml(text));

/** Returns a complete HTML fragment for the clipboard. */
export function page(elements: readonly string[]): string {
  // The fonts are chosen from the whole content.
  const html = elements.join('');
  return `<div style="font-family:-apple-system,BlinkMacSystemFont,'Segoe UI',${hanFonts(html).sans},sans-serif;color:#202124">${html}</div>`;
}
