import type { Block } from './blocks.ts';
import { layOut, margin, type Row, sheetWidth } from './layout.ts';

const pageHeight = 842;
const textHeight = pageHeight - 2 * margin;

/** What the western font that every reader has keeps between its plain letters and its accented ones. */
const typographic = '€.‚ƒ„…†‡ˆ‰Š‹Œ.Ž..‘’“”•–—˜™š›œ.žŸ';

/** The code of a letter in that font. */
function westernCode(letter: string) {
  const code = letter.codePointAt(0)!;
  if (code < 0x80 || (code >= 0xa0 && code < 0x100)) return code;
  const place = typographic.indexOf(letter);
  return place < 0 ? undefined : 0x80 + place;
}

/** Fonts that readers bring along for the letters which that one lacks. */
const asianFonts = [
  { name: 'STSong-Light', ordering: 'GB1', encoding: 'UniGB-UTF16-H' },
  { name: 'HYSMyeongJo-Medium', ordering: 'Korea1', encoding: 'UniKS-UTF16-H' },
];

/** The objects of a file, each of which may refer to others by number. */
class Objects {
  readonly #bodies: string[] = [];

  add(body = '') {
    this.#bodies.push(body);
    return `${this.#bodies.length} 0 R`;
  }

  /** Gives its content to an object that others had to refer to before. */
  fill(reference: string, body: string) {
    this.#bodies[parseInt(reference, 10) - 1] = body;
  }

  /** The whole file; its last part tells where each object begins. */
  write(root: string) {
    let file = '%PDF-1.7\n';
    const places = this.#bodies.map((body, index) => {
      const place = file.length;
      file += `${index + 1} 0 obj\n${body}\nendobj\n`;
      return `${String(place).padStart(10, '0')} 00000 n \n`;
    });
    const size = places.length + 1;
    const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`;
    const end = `trailer\n<< /Size ${size} /Root ${root} >>\nstartxref\n${file.length}\n%%EOF\n`;
    return new TextEncoder().encode(file + table + end);
  }
}

function addAsianFont(objects: Objects, { name, ordering, encoding }: (typeof asianFonts)[0]) {
  const descriptor = objects.add(
    `<< /Type /FontDescriptor /FontName /${name} /Flags 6 /FontBBox [0 -120 1000 880] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 90 >>`,
  );
  const letters = objects.add(
    `<< /Type /Font /Subtype /CIDFontType0 /BaseFont /${name} /FontDescriptor ${descriptor} /DW 1000 /CIDSystemInfo << /Registry (Adobe) /Ordering (${ordering}) /Supplement 1 >> >>`,
  );
  return objects.add(
    `<< /Type /Font /Subtype /Type0 /BaseFont /${name} /Encoding /${encoding} /DescendantFonts [${letters}] >>`,
  );
}

/** A letter in the font that has it: 0 is the western one. */
function encoded(letter: string) {
  const code = westernCode(letter);
  const font = code !== undefined ? 0 : /\p{Script=Hangul}/u.test(letter) ? 2 : 1;
  const bytes = code !== undefined ? Buffer.of(code) : Buffer.from(letter, 'utf16le').swap16();
  return { font, hex: bytes.toString('hex') };
}

/** Draws a row, in one piece as long as the font stays the same. */
function drawnRow({ text, size, x, y }: Row) {
  const pieces: ReturnType<typeof encoded>[] = [];
  for (const letter of text) {
    const next = encoded(letter);
    const last = pieces.at(-1);
    if (last?.font === next.font) last.hex += next.hex;
    else pieces.push(next);
  }
  const drawn = pieces.map(({ font, hex }) => `/F${font} ${size} Tf <${hex}> Tj`).join(' ');
  const below = margin + ((y - margin) % textHeight);
  return `BT ${x} ${(pageHeight - below).toFixed(1)} Td ${drawn} ET`;
}

const pageOf = ({ y }: Row) => Math.floor((y - margin) / textHeight);

export function inPdf(blocks: Block[]) {
  const { rows } = layOut(blocks);
  const objects = new Objects();
  const pages = objects.add();
  const westernFont = objects.add(
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
  );
  const fonts = [westernFont, ...asianFonts.map((font) => addAsianFont(objects, font))];
  const fontNames = fonts.map((font, index) => `/F${index} ${font}`).join(' ');
  const kids = Array.from({ length: pageOf(rows.at(-1)!) + 1 }, (_, page) => {
    const content = rows
      .filter((row) => pageOf(row) === page)
      .map(drawnRow)
      .join('\n');
    const stream = objects.add(`<< /Length ${content.length} >>\nstream\n${content}\nendstream`);
    return objects.add(`<< /Type /Page /Parent ${pages} /Contents ${stream} >>`);
  });
  objects.fill(
    pages,
    `<< /Type /Pages /Kids [${kids.join(' ')}] /Count ${kids.length} /MediaBox [0 0 ${sheetWidth} ${pageHeight}] /Resources << /Font << ${fontNames} >> >> >>`,
  );
  return objects.write(objects.add(`<< /Type /Catalog /Pages ${pages} >>`));
}
