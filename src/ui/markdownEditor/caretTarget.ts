import { blockAround, blocksOf, compact, ownText, ownTexts } from './editableBlocks.ts';
import { type LineAnchor, lineAnchorAt } from './lineAnchor.ts';

/** A clicked place in a rendered text, described so that the same place can be found in the editor. */
export interface CaretTarget {
  /** Text of the clicked block without white space. Empty if the click was outside all blocks. */
  text: string;
  /** Number of blocks with the same text above the clicked one. */
  occurrence: number;
  /** Number of characters in `text` before the caret. */
  offset: number;
  /** Number of characters in the block before the caret, including white space. */
  exactOffset?: number;
  x: number;
  y: number;
  /** The clicked line, which stays in its place on the screen when the editor opens. */
  anchor?: LineAnchor;
  /** Set when the caret was in an empty last line. The editor then begins a new line at the end of the text. */
  beginsLine?: boolean;
}

interface Caret {
  node: Node;
  offset: number;
}

function caretAt(x: number, y: number): Caret | undefined {
  const position = document.caretPositionFromPoint?.(x, y);
  if (position) return { node: position.offsetNode, offset: position.offset };
  const range = document.caretRangeFromPoint?.(x, y);
  return range ? { node: range.startContainer, offset: range.startOffset } : undefined;
}

/**
 * Returns how many characters of a block are before the caret. White space and the text of inner blocks don't count.
 */
function charactersBefore(caret: Caret, block: Element, before: Range): number {
  let count = 0;
  for (const text of ownTexts(block)) {
    if (!before.intersectsNode(text)) continue;
    if (text === caret.node) return count + compact(text.data.slice(0, caret.offset)).length;
    count += compact(text.data).length;
  }
  return count;
}

/** Describes the place in a region at which the user has clicked. */
export function caretTargetFromPoint(
  region: Element,
  x: number,
  y: number,
  clicked: Element,
): CaretTarget {
  const caret = caretAt(x, y);
  const anchor =
    caret?.node instanceof Text ? lineAnchorAt(caret.node, caret.offset, y) : undefined;
  const around = caret?.node instanceof Element ? caret.node : caret?.node.parentElement;
  const block = blockAround(around ?? null, region) ?? blockAround(clicked, region);
  if (!block) return { text: '', occurrence: 0, offset: 0, x, y };

  const text = ownText(block);
  const all = blocksOf(region);
  const earlier = all.slice(0, all.indexOf(block));
  const target: CaretTarget = {
    text,
    occurrence: earlier.filter((each) => ownText(each) === text).length,
    offset: text.length,
    exactOffset: block.textContent.length,
    x,
    y,
    anchor,
  };
  if (!caret || !block.contains(caret.node)) return target;
  const before = document.createRange();
  before.setStart(block, 0);
  before.setEnd(caret.node, caret.offset);
  return {
    ...target,
    offset: charactersBefore(caret, block, before),
    exactOffset: before.toString().length,
  };
}
