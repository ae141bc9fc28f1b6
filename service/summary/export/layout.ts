import type { Block } from './blocks.ts';

/** A line of text with its place on a sheet as wide as A4 and as long as it takes; sizes are in points. */
export interface Row {
  text: string;
  size: number;
  x: number;
  y: number;
}

export const sheetWidth = 595;
export const margin = 56;
const indent = 16;
const sizes = { title: 22, heading: 15, item: 11, line: 11 };

/** Latin letters are about half as wide as they are high, Chinese ones as wide. */
const latinWidth = 0.52;
const widthOf = (text: string) =>
  [...text].reduce((width, letter) => width + (letter < '\u2e80' ? latinWidth : 1), 0);

/** Breaks a text between words, between any two Chinese letters, and within a word too long for a row. */
function breakText(text: string, width: number) {
  const rows = [''];
  const longest = Math.floor(width / latinWidth);
  const pieces = new RegExp(`[^\\s\\u2e80-\\uffff]{1,${longest}}\\s*|.`, 'gsu');
  for (const piece of text.match(pieces) ?? []) {
    const row = rows.at(-1)!;
    if (row && widthOf(row + piece.trimEnd()) > width) rows.push(piece);
    else rows[rows.length - 1] = row + piece;
  }
  return rows;
}

/** Puts each row below the one before. */
export function layOut(blocks: Block[]) {
  const rows: Row[] = [];
  let y = margin;
  for (const { kind, text, depth, speaker } of blocks) {
    const size = sizes[kind];
    const x = margin + depth * indent;
    const words = `${kind === 'item' ? '• ' : ''}${speaker ? `${speaker}: ` : ''}${text}`;
    y += size * 0.6;
    for (const row of breakText(words, (sheetWidth - margin - x) / size)) {
      y += size * 1.4;
      rows.push({ text: row, size, x, y });
    }
  }
  return { rows, height: y + margin };
}
