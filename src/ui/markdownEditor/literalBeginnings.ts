import type { JSONContent } from '@tiptap/core';
import { hide } from './plainCharacters.ts';

/** Where a line of text would be read as a heading, a list or a line across the page. */
const blockMarks = [
  /(?<=^ *)(?=(?:#{1,6}|[-+])(?:\s|$)|(?:-[- ]*|=+)$)/gm,
  /(?<=^ *\d{1,9})(?=[.)](?:\s|$))/gm,
];
const escape = hide('\\');

const escaped = (line: JSONContent): JSONContent => ({
  ...line,
  text: blockMarks.reduce((text, mark) => text.replaceAll(mark, escape), line.text!),
});

/** A document whose paragraphs stay what they are in Markdown, also one that begins with "1. May". */
export function withLiteralBeginnings(node: JSONContent): JSONContent {
  const content = node.content?.map((child, place, line) => {
    const isInLine = place > 0 && line[place - 1]!.type !== 'hardBreak';
    if (node.type !== 'paragraph') return withLiteralBeginnings(child);
    return isInLine || !child.text || child.marks?.length ? child : escaped(child);
  });
  return content ? { ...node, content } : node;
}
