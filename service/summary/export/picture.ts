/*
 * Turns blocks into an SVG picture as high as its rows need, with one text element for each row
 * that layOut has placed.
 */
import type { Block } from './blocks.ts';
import { layOut, sheetWidth } from './layout.ts';
import { printable } from './printable.ts';

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };

/**
 * Replaces all signs in one pass, so the & of a new &lt; is not escaped again. Quotes stay as they
 * are, so the result belongs between tags, not in an attribute.
 */
export const escapeXml = (text: string): string =>
  printable(text).replaceAll(/[&<>]/g, (letter) => escapes[letter]!);

/** One long picture, whose text is drawn by whoever shows it. */
export function inPicture(blocks: Block[]) {
  const { rows, height } = layOut(blocks);
  const texts = rows.map(
    ({ text, size, x, y }) =>
      `<text x="${x}" y="${y}" font-size="${size}">${escapeXml(text)}</text>`,
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${sheetWidth}" height="${height}" font-family="sans-serif">
<rect width="100%" height="100%" fill="white"/>
${texts.join('\n')}
</svg>
`;
}
