import { type IParagraphOptions, Paragraph, Table } from 'docx';
import { gap } from './formats.ts';

/** A table, or the options from which a paragraph is created. Lists add their markers to these options first. */
export type Block = IParagraphOptions | Table;

export const finished = (blocks: readonly Block[]): (Paragraph | Table)[] =>
  blocks.flatMap((block, index) => {
    if (!(block instanceof Table)) return new Paragraph(block);
    // Word merges two adjacent tables, so put a paragraph between them.
    return blocks[index + 1] instanceof Table ? [block, new Paragraph(gap)] : block;
  });
