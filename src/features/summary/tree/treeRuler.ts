import { findPart } from './treeParts.ts';
import type { TreeStyle } from './treeStyle.ts';

type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom' | 'width' | 'height'>;

/** Measures the elements of a tree. All positions are relative to the tree's element, whose place is `frame`. */
export function createTreeRuler(frame: DOMRect, style: TreeStyle) {
  const boxOf = (element: Element): Box => {
    const { left, top, width, height } = element.getBoundingClientRect();
    const [x, y] = [left - frame.left, top - frame.top];
    return { left: x, top: y, right: x + width, bottom: y + height, width, height };
  };
  return {
    style,
    boxOf,
    /** Returns the centre of the element that marks where lines begin. Undefined if there is none or it is hidden. */
    anchorX(title: Element): number | undefined {
      const anchor = findPart(title, 'anchor');
      const box = anchor && boxOf(anchor);
      return box && box.width >= 0.5 ? box.left + box.width / 2 : undefined;
    },
    /** Returns how far left a line can begin below an element: after its rounded lower left corner. */
    leastX(element: Element): number {
      const { left, width } = boxOf(element);
      const text = getComputedStyle(element).borderBottomLeftRadius;
      const value = Number.parseFloat(text) || 0;
      const corner = Math.max(0, text.includes('%') ? (value / 100) * width : value);
      return left + corner + style.width;
    },
    /** Returns the height at which a line leads to an element. */
    forkOf: ({ top, height }: Box): number => top + Math.min(style.rowFork, height / 2),
    /** A line whose width is an odd number is sharp only if its centre is in the middle of a pixel. */
    snap: (x: number): number => Math.round(x) + (style.width % 2 === 1 ? 0.5 : 0),
  };
}

export type TreeRuler = ReturnType<typeof createTreeRuler>;

/** Returns the radius for a bend between two positions. It is smaller if there isn't enough room. */
export const bend = (radius: number, from: number, to: number): number =>
  to > from ? Math.min(radius, to - from) : 0;
