/*
 * Turns blocks into a Word file, one paragraph for each block in the given order.
 */
import { Document, HeadingLevel, Packer, Paragraph, TextRun } from 'docx';
import type { Block } from './blocks.ts';
import { printable } from './printable.ts';

const styles = {
  title: { heading: HeadingLevel.TITLE },
  heading: { heading: HeadingLevel.HEADING_1 },
  item: {},
  line: { spacing: { after: 160 } },
};

export function inWord(blocks: Block[]) {
  // The bullet can't be part of the styles, because its level is the depth of the block. A speaker
  // becomes a bold run before the text, such as "Ada: ".
  const children = blocks.map(
    ({ kind, text, depth, speaker }) =>
      new Paragraph({
        ...styles[kind],
        ...(kind === 'item' && { bullet: { level: depth } }),
        children: [
          ...(speaker ? [new TextRun({ text: printable(`${speaker}: `), bold: true })] : []),
          new TextRun(printable(text)),
        ],
      }),
  );
  return Packer.toBuffer(new Document({ sections: [{ children }] }));
}
