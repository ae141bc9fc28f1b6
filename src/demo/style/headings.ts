import type { TreeNode } from '#ui/markdown/tree.ts';

/** The id of a heading, made from its text. */
export const headingId = (text: string): string =>
  `s-${text
    .trim()
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, '-')
    .replace(/^-|-$/g, '')}`;

/** The main headings of a Markdown text, in order. */
export const headingsOf = (markdown: string): { id: string; label: string }[] =>
  Array.from(markdown.matchAll(/^## (.*)/gm), ([, text = '']) => ({
    id: headingId(text),
    label: text.trim(),
  }));

/** The text of a node without its formatting. */
export const textOf = ({ value, children = [] }: TreeNode): string =>
  value ?? children.map(textOf).join('');
