import { inflateSync } from 'node:zlib';
import type { BrowserCommand } from 'vitest/node';

export interface PrintedPage {
  /** In points. */
  width: number;
  height: number;
  text: string;
}

type Objects = Map<string, string>;

/** The parts of a PDF by their numbers, with their streams unpacked. */
function objectsOf(pdf: Buffer): Objects {
  const parts = pdf.toString('latin1').matchAll(/(\d+) 0 obj(.*?)endobj/gs);
  return new Map(
    Array.from(parts, ([, number, body]) => {
      const [head, packed] = body!.split(/stream\r?\n/);
      const isPacked = packed !== undefined && head!.includes('/FlateDecode');
      const stream = isPacked ? inflateSync(Buffer.from(packed, 'latin1')).toString('latin1') : '';
      return [number!, head! + stream];
    }),
  );
}

const characterOf = (code: string) => Buffer.from(code, 'hex').swap16().toString('utf16le');

/** What each glyph of a font stands for. */
function charactersOf(map: string): Map<string, string> {
  const characters = new Map<string, string>();
  for (const [, list] of map.matchAll(/beginbfchar(.*?)endbfchar/gs))
    for (const [, glyph, code] of list!.matchAll(/<(\w+)> <(\w+)>/g))
      characters.set(glyph!, characterOf(code!));
  for (const [, list] of map.matchAll(/beginbfrange(.*?)endbfrange/gs))
    for (const [, first, last, code] of list!.matchAll(/<(\w+)> <(\w+)> <(\w+)>/g))
      for (let glyph = parseInt(first!, 16); glyph <= parseInt(last!, 16); glyph++) {
        const character = parseInt(code!, 16) + glyph - parseInt(first!, 16);
        const name = glyph.toString(16).toUpperCase().padStart(first!.length, '0');
        characters.set(name, String.fromCodePoint(character));
      }
  return characters;
}

function readPage(page: string, objects: Objects): PrintedPage {
  const [, width, height] = /\/MediaBox \[0 0 ([\d.]+) ([\d.]+)/.exec(page)!.map(Number);
  const fonts = new Map(
    Array.from(page.matchAll(/\/(F\d+) (\d+) 0 R/g), ([, name, font]) => {
      const [, map] = /\/ToUnicode (\d+)/.exec(objects.get(font!)!) ?? [];
      return [name, charactersOf(objects.get(map!) ?? '')];
    }),
  );
  const [, contents] = /\/Contents (\d+)/.exec(page)!;
  let characters = new Map<string, string>();
  let text = '';
  for (const [, font, glyphs] of objects.get(contents!)!.matchAll(/\/(F\d+) \S+ Tf|<(\w+)>/g)) {
    if (font) characters = fonts.get(font)!;
    const length = [...characters.keys()][0]?.length ?? 4;
    for (let at = 0; at < (glyphs?.length ?? 0); at += length)
      text += characters.get(glyphs!.slice(at, at + length)) ?? '';
  }
  return { width: width!, height: height!, text };
}

/** Prints a page as the browser would, and reads the sheets that come out. */
export const printedPages: BrowserCommand<[html: string]> = async ({ context }, html) => {
  const page = await context.newPage();
  try {
    await page.setContent(html);
    const objects = objectsOf(await page.pdf({ preferCSSPageSize: true, printBackground: true }));
    return [...objects.values()]
      .filter((part) => /\/Type \/Page\b/.test(part))
      .map((part) => readPage(part, objects));
  } finally {
    await page.close();
  }
};
