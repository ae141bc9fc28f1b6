import { clamp } from '#base/clamp.ts';
import { wrapLines } from '#base/wrapLines.ts';
import type { FlowchartNodeItem } from '#models/summary/records.ts';

export interface Point {
  x: number;
  y: number;
}

export interface Font {
  size: number;
  bold: boolean;
}

/** Returns the width of a text in a font. */
export type Measure = (text: string, font: Font) => number;

/** Wrapped text. Each line is centred vertically within `lineHeight`. */
export interface TextBlock {
  lines: string[];
  font: Font;
  lineHeight: number;
}

interface Size {
  width: number;
  height: number;
}

export interface NodePart extends Size {
  type: FlowchartNodeItem['type'];
  title: TextBlock;
  content?: TextBlock;
}

export type LabelPart = Size & { text: TextBlock };

export const contentGap = 6;
const labelPadding = 4;

const heightOf = ({ lines, lineHeight }: TextBlock): number => lines.length * lineHeight;

export const textHeight = ({ title, content }: Pick<NodePart, 'title' | 'content'>): number =>
  heightOf(title) + (content ? contentGap + heightOf(content) : 0);

const titleFont: Font = { size: 11, bold: true };
const textFont: Font = { size: 10, bold: false };

/** Returns functions that wrap the texts of a flowchart, and calculate the sizes of its nodes and labels. */
export function partMaker(measure: Measure) {
  function wrap(text: string, width: number, font: Font, lineHeight: number): TextBlock {
    const fits = (line: string) => measure(line, font) <= width;
    const lines = text.split('\n').flatMap((paragraph) => wrapLines(paragraph, fits));
    return { lines, font, lineHeight };
  }

  function node({ type, title, content }: FlowchartNodeItem): NodePart {
    const isDecision = type === 'decision';
    const width = isDecision ? 220 : 176;
    const textWidth = (isDecision ? width / 2 : width) - 20;
    const texts = {
      title: wrap(title, textWidth, titleFont, 15),
      content: content ? wrap(content, textWidth, textFont, 14) : undefined,
    };
    const inside = textHeight(texts);
    // A diamond is only wide enough for the text in the middle half of its height, so double the height.
    const height = isDecision ? (inside + 20) * 2 : inside + 24;
    return { type, width, height, ...texts };
  }

  function label(text: string): LabelPart {
    const width = clamp(10 * [...text].length + 12, 24, 110);
    const block = wrap(text, width - 2 * labelPadding, textFont, 14);
    return { width, height: heightOf(block) + 2 * labelPadding, text: block };
  }

  return { node, label };
}
