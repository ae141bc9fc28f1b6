import { type IParagraphOptions, Paragraph, Table } from 'docx';
import { gap } from './formats.ts';

/** A paragraph stays open until the end: a list still puts its marker into it. */
export type Block = IParagraphOptions | Table;

export const finished = (blocks: readonly Block[]): (Paragraph | Table)[] =>
  blocks.flatMap((block, index) => {
    if (!(block instanceof Table)) return new Paragraph(block);
    // Two tables that touch each other are one to Word.
    return blocks[index + 1] instanceof Table ? [block, new Paragraph(gap)] : block;
  });
