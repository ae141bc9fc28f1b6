import type { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { clamp } from '#base/clamp.ts';
import type { CaretTarget } from './caretTarget.ts';
import { compact } from './editableBlocks.ts';

interface TextBlock {
  node: Node;
  start: number;
  text: string;
}

/** Texts with fewer characters aren't searched for inside other blocks, because they occur too often. */
const shortestPart = 4;

function textBlocksOf(document: Node): TextBlock[] {
  const blocks: TextBlock[] = [];
  document.descendants((node, position) => {
    if (!node.isTextblock) return;
    blocks.push({ node, start: position + 1, text: compact(node.textContent) });
  });
  return blocks;
}

/** Returns the position after a number of characters in a block. White space doesn't count. */
function positionAfter(characters: number, { node, start }: TextBlock): number {
  if (characters <= 0) return start;
  let charactersLeft = characters;
  for (let index = 0, at = start; index < node.childCount; index += 1) {
    const { text = '', nodeSize } = node.child(index);
    for (let index = 0; index < text.length; index += 1) {
      if (compact(text[index]!)) charactersLeft -= 1;
      if (charactersLeft === 0) return at + index + 1;
    }
    at += nodeSize;
  }
  return start + node.content.size;
}

/**
 * Returns the position in the editor for a place that was clicked in the rendered text. Undefined if the text isn't
 * found.
 */
export function caretPosition(
  document: Node,
  { text, occurrence, offset, exactOffset = 0 }: Omit<CaretTarget, 'x' | 'y' | 'anchor'>,
): number | undefined {
  if (!text) return undefined;
  const blocks = textBlocksOf(document);
  const same = blocks.filter((block) => block.text === text);
  const exact = same[occurrence] ?? same.at(-1);
  if (exact) {
    const last = exact.start + Math.min(exactOffset, exact.node.content.size);
    let position = positionAfter(offset, exact);
    // `offset` doesn't count white space, so move past the white space before the caret.
    while (position < last && !compact(document.textBetween(position, position + 1))) position += 1;
    return position;
  }
  if (text.length < shortestPart) return undefined;

  for (const block of blocks) {
    const { length } = block.text;
    const within = block.text.indexOf(text);
    if (within >= 0) return positionAfter(within + offset, block);
    // The rendered text may show several blocks of the editor as one.
    const part = length * 2 >= text.length ? text.indexOf(block.text) : -1;
    if (part >= 0) return positionAfter(clamp(offset - part, 0, length), block);
  }
  return undefined;
}

/** A target at the end of the text, because no point of the editor has these coordinates. */
const newLine: CaretTarget = {
  text: '',
  occurrence: 0,
  offset: 0,
  x: -1,
  y: -1,
  beginsLine: true,
};

/** Describes the place of the caret in an editor. Returns undefined if the caret is behind the last word. */
export function caretTargetOf({ state, view }: Editor): CaretTarget | undefined {
  const { doc, selection } = state;
  const { head, $head } = selection;
  if (!compact(doc.textBetween(head, doc.content.size)))
    return $head.parent.content.size === 0 ? newLine : undefined;
  const above = textBlocksOf(doc).filter(({ start }) => start <= head);
  const { start, text } = above.pop()!;
  const { left, top, bottom } = view.coordsAtPos(head);
  const y = (top + bottom) / 2;
  return {
    text,
    occurrence: above.filter((block) => block.text === text).length,
    offset: compact(doc.textBetween(start, head)).length,
    exactOffset: head - start,
    x: left,
    y,
    anchor: { side: 1, y },
  };
}
