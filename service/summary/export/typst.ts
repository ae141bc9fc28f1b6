import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { NodeCompiler } from '@myriaddreamin/typst-ts-node-compiler';
import { isJapanese } from '#i18n/hanFonts.ts';

const require = createRequire(import.meta.url);

const fontFolders = [
  join(dirname(require.resolve('@embedpdf/fonts-latin')), '../fonts'),
  join(dirname(require.resolve('@embedpdf/fonts-sc')), '../fonts'),
  join(dirname(require.resolve('@embedpdf/fonts-jp')), '../fonts'),
  join(dirname(require.resolve('@embedpdf/fonts-kr')), '../fonts'),
  join(dirname(require.resolve('@embedpdf/fonts-hebrew')), '../fonts'),
  join(dirname(require.resolve('@embedpdf/fonts-arabic')), '../fonts'),
  dirname(require.resolve('@expo-google-fonts/noto-sans-thai')),
  dirname(require.resolve('@expo-google-fonts/noto-sans-devanagari')),
  dirname(require.resolve('@expo-google-fonts/noto-emoji')),
];

/** Returns the fonts for a text. Each letter is drawn with the first font that contains it. */
const fontsFor = (text: string) => [
  'Noto Sans',
  ...(isJapanese(text) ? ['Noto Sans Japanese'] : []),
  'Noto Sans S Chinese',
  'Noto Sans Korean',
  'Noto Sans Hebrew',
  'Noto Naskh Arabic',
  'Noto Sans Thai',
  'Noto Sans Devanagari',
  'Noto Emoji',
];

let compiler: NodeCompiler | undefined;

/** Adds fonts and colour to Typst code, and compiles it. */
export function typeset(code: string) {
  compiler ??= NodeCompiler.create({ fontArgs: [{ fontPaths: fontFolders }] });
  const mainFileContent = `#set text(font: (${fontsFor(code)
    .map((font) => `"${font}"`)
    .join(', ')}), size: 10.5pt, fill: rgb("#202124"))\n${code}`;
  const document = compiler.compile({ mainFileContent });
  if (!document.result)
    throw new Error(`Typst cannot compile the document: ${document.takeError()?.shortDiagnostics}`);
  return { compiler, document: document.result };
}

/** Returns a text as a Typst string literal. Tabs become spaces, because the fonts contain no tab. */
export const quoted = (text: string): string =>
  `"${text.replaceAll(/["\\]/g, '\\$&').replaceAll('\n', '\\n').replaceAll('\t', '    ')}"`;
