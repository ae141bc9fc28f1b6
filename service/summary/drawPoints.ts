import { wrapLines } from '#base/wrapLines.ts';
import { pictureFonts } from '#i18n/hanFonts.ts';
import { printable } from '#models/export/printable.ts';

/** Size of the picture. */
export const [width, height] = [1200, 400];

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
const escapeXml = (text: string): string =>
  printable(text).replaceAll(/[&<>]/g, (letter) => escapes[letter]!);

/** Returns the width of a text. Chinese, Japanese and Korean characters are twice as wide as others. */
const widthOf = (text: string) => text.length + (text.match(/[\u1100-\uffdc]/g)?.length ?? 0);

/** A size in which the points are drawn, in units of the picture. */
interface TextSize {
  size: number;
  lineHeight: number;
  /** Space below each point. */
  gap: number;
  /** Number of letters that fit on a line. */
  mostLetters: number;
}

const normalText: TextSize = { size: 28, lineHeight: 38, gap: 20, mostLetters: 74 };

/** For a picture that is shown in half its width, for example beside the question who spoke. */
const mediumText: TextSize = { size: 38, lineHeight: 50, gap: 16, mostLetters: 54 };

/** For phones, where the picture is shown in a quarter of its width. The letters are 16 pixels high there. */
const largeText: TextSize = { size: 60, lineHeight: 76, gap: 34, mostLetters: 34 };

/** Draws as many points as fit into the picture. A point is cut only if it fills the whole picture. */
function drawFitting(points: string[], { size, lineHeight, gap, mostLetters }: TextSize): string {
  const room = height - 60;
  const heightOf = (shown: string[][]) => shown.flat().length * lineHeight + shown.length * gap;
  const shown = points.map((point) =>
    wrapLines(point, (text) => widthOf(text) <= mostLetters, Math.floor(room / lineHeight)),
  );
  while (heightOf(shown) - gap > room) shown.pop();
  const top = (height - heightOf(shown) + gap + lineHeight + 0.7 * size) / 2;
  const rows = shown.map((lines, index) => {
    const y = Math.round(top + heightOf(shown.slice(0, index)));
    const spans = lines.map(
      (text, index) => `<tspan x="96" y="${y + index * lineHeight}">${escapeXml(text)}</tspan>`,
    );
    return `<circle cx="72" cy="${y - size / 3}" r="${size / 6}" opacity="0.5"/>
<text font-size="${size}">${spans.join('')}</text>`;
  });
  return rows.join('\n');
}

/** Draws the points as an SVG picture, in greys that suit every theme. */
export function drawPoints(points: string[]): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="${pictureFonts(points.join(''))}">
<style>svg{fill:#262626}.ground{fill:#fff}@media (prefers-color-scheme:dark){svg{fill:#ececec}.ground{fill:#000}}
.small,.medium{display:none}
@media (max-width:600px){.medium{display:inline}.large{display:none}}
@media (max-width:450px){.small{display:inline}.medium{display:none}}</style>
<rect class="ground" width="${width}" height="${height}"/>
<g class="large">${drawFitting(points, normalText)}</g>
<g class="medium">${drawFitting(points, mediumText)}</g>
<g class="small">${drawFitting(points, largeText)}</g>
</svg>`;
}
