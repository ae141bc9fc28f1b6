import type { Literal, Nodes, Root } from 'mdast';
import remarkGfm from 'remark-gfm';
import remarkParse from 'remark-parse';
import remarkStringify from 'remark-stringify';
import { unified } from 'unified';
import { markdownPlugins } from '#ui/markdown/markdownPlugins.ts';
import { oneParagraphPlugin } from '#ui/markdown/oneParagraphPlugin.ts';
import { readMarkdown } from '#ui/markdown/readMarkdown.ts';

/** A part of a text that is written without escapes. */
export interface Verbatim extends Literal {
  type: 'verbatim';
}

declare module 'mdast' {
  interface PhrasingContentMap {
    verbatim: Verbatim;
  }
  interface RootContentMap {
    verbatim: Verbatim;
  }
}

const statement = unified().use(remarkParse).use(oneParagraphPlugin).use(markdownPlugins).freeze();

const holdsLines = ['list', 'blockquote'];

const writer = unified()
  .use(remarkGfm, { singleTilde: false, tablePipeAlign: false })
  .use(remarkStringify, {
    bullet: '-',
    rule: '-',
    // Add a blank line between a list or quote and a table. Without it, the table would be part of the last line above.
    join: [
      (above, below) => (below.type === 'table' && holdsLines.includes(above.type) ? 1 : undefined),
    ],
    handlers: { verbatim: ({ value }: Verbatim) => value },
  })
  .freeze();

/** Parses a text. A statement is parsed as one paragraph, even if it begins like a list or heading. */
export const parseMarkdown = (text: string, isStatement: boolean): Root =>
  isStatement ? (statement.runSync(statement.parse(text), text) as Root) : readMarkdown(text);

export const stringifyMarkdown = (node: Nodes): string =>
  writer.stringify(node as Root).replace(/\n$/, '');
