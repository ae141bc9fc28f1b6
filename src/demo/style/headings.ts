import type { TreeNode } from '#ui/markdown/tree.ts';

/** Returns the id of a heading, which is made from its text. */
export const headingId = (text: string): string =>
  `s-${text
    .trim()
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, '-')
    .replace(/^-|-$/g, '')}`;

/** Returns the headings of level 2 in a Markdown text, in order. */
export const headingsOf = (markdown: string): { id: string; label: string }[] =>
  Array.from(markdown.matchAll(/^## (.*)/gm), ([, text = '']) => ({
    id: headingId(text),
    label: text.trim(),
  }));

/** Returns the text of a Markdown node without formatting. */
export const textOf = ({ value, children = [] }: TreeNode): string =>
  value ?? children.map(textOf).join('');
