import { type IParagraphOptions, Paragraph, Table } from 'docx';

/** A paragraph stays open until the end: a list still puts its marker into it. */
export type Block = IParagraphOptions | Table;

export const finished = (block: Block): Paragraph | Table =>
  block instanceof Table ? block : new Paragraph(block);
