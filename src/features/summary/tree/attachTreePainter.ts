import '#base/unbuilt.ts';

export interface TreePainterHandle {
  refresh: () => void;
  destroy: () => void;
}

/** Draws the lines of a tree that is marked with `data-vl-tree`. */
export const attachTreePainter = (_flow: HTMLElement): TreePainterHandle | undefined => undefined;
