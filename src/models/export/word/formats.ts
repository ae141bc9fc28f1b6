import {
  BorderStyle,
  type IBorderOptions,
  type IParagraphOptions,
  type IRunOptions,
  LineRuleType,
  ShadingType,
} from 'docx';
import { isJapanese } from '#i18n/hanFonts.ts';

// Fonts are measured in half points, borders in eighths of a point, everything else in twentieths.

/** Of the whole document. */
export const fontsOf = (text: string) => ({
  ascii: 'Arial',
  hAnsi: 'Arial',
  cs: 'Arial',
  eastAsia: isJapanese(text) ? 'Yu Gothic' : 'Microsoft YaHei',
});

export type RunFormat = Omit<IRunOptions, 'children' | 'text' | 'break'>;
export type ParagraphFormat = Omit<IParagraphOptions, 'children' | 'text'>;

export const bodyRun: RunFormat = { size: 22, color: '202124' };

/** Without the rule some programs take the line for a fixed height, and print a second one over it. */
export const spaced = (before: number, after: number, line = 336) => ({
  before,
  after,
  line,
  lineRule: LineRuleType.AUTO,
});

export const bodySpacing = spaced(0, 160);

/** A4, upright. */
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

/** The look of a heading: level 0 is the title of the document. */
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

/** Whether a text begins at the right. */
export const isRightToLeft = (text: string): boolean =>
  rightToLeft.test(firstLetter.exec(text)?.[0] ?? '');

/** What all paragraphs have in common, with what is special about one. Each begins at the side of its script. */
export const paragraph = (
  children: IParagraphOptions['children'],
  ...formats: ParagraphFormat[]
): IParagraphOptions =>
  Object.assign({ widowControl: true, spacing: bodySpacing }, ...formats, { children });

/** The room below a box. */
export const gap = paragraph([], { spacing: spaced(0, 160, 80) });
