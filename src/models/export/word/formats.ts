import {
  BorderStyle,
  type IBorderOptions,
  type IParagraphOptions,
  type IRunOptions,
  LineRuleType,
  ShadingType,
} from 'docx';
import { isJapanese } from '#i18n/hanFonts.ts';

// Font sizes are in half points, borders in eighths of a point, and all other measures in twentieths of a point.

/** Returns the fonts of the document. Japanese and Chinese need different fonts for the same characters. */
export const fontsOf = (text: string) => ({
  ascii: 'Arial',
  hAnsi: 'Arial',
  cs: 'Arial',
  eastAsia: isJapanese(text) ? 'Yu Gothic' : 'Microsoft YaHei',
});

export type RunFormat = Omit<IRunOptions, 'children' | 'text' | 'break'>;
export type ParagraphFormat = Omit<IParagraphOptions, 'children' | 'text'>;

export const bodyRun: RunFormat = { size: 22, color: '202124' };

/**
 * Returns the spacing of a paragraph. Without `lineRule`, some programs treat the line height as fixed, and print lines
 * over each other.
 */
export const spaced = (before: number, after: number, line = 336) => ({
  before,
  after,
  line,
  lineRule: LineRuleType.AUTO,
});

export const bodySpacing = spaced(0, 160);

/** A4 in portrait format. */
export const page = {
  size: { width: 11_906, height: 16_838 },
  margin: { top: 1134, right: 1134, bottom: 1134, left: 1134 },
};
export const contentWidth = page.size.width - page.margin.left - page.margin.right;

const headings = [
  { size: 40, before: 0, after: 260 },
  { size: 30, before: 360, after: 140 },
  { size: 25, before: 220, after: 140 },
  { size: 22, before: 220, after: 140 },
];

/** Returns the format of a heading. Level 0 is the title of the document. */
export function headingFormat(level: number) {
  const { size, before, after } = headings[Math.min(level, headings.length - 1)]!;
  const run: RunFormat = { size, bold: true, boldComplexScript: true, color: '000000' };
  const spacing = spaced(before, after, 300);
  return { run, paragraph: { spacing, keepNext: true, keepLines: true } };
}

export const lightRule: IBorderOptions = { style: BorderStyle.SINGLE, size: 4, color: 'D9D9D9' };

export const fill = (color: string) => ({ type: ShadingType.CLEAR, fill: color });

const firstLetter = /\p{L}/u;
const rightToLeft =
  /[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]/u;

/** Whether the first letter of a text belongs to a script that is written from right to left. */
export const isRightToLeft = (text: string): boolean =>
  rightToLeft.test(firstLetter.exec(text)?.[0] ?? '');

/** Returns a paragraph with the common format, which `formats` can override. */
export const paragraph = (
  children: IParagraphOptions['children'],
  ...formats: ParagraphFormat[]
): IParagraphOptions =>
  Object.assign({ widowControl: true, spacing: bodySpacing }, ...formats, { children });

/** An empty paragraph, which leaves a gap below a box or a table. */
export const gap = paragraph([], { spacing: spaced(0, 160, 80) });
