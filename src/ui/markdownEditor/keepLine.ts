import type { EditorView } from '@tiptap/pm/view';
import type { LineAnchor } from './lineAnchor.ts';

/** Returns the element that scrolls the given element. */
export function scrollerAround(element: Element): Element | null {
  for (let around = element.parentElement; around; around = around.parentElement) {
    const scrolls = ['auto', 'scroll', 'overlay'].includes(getComputedStyle(around).overflowY);
    if (scrolls && around.scrollHeight > around.clientHeight) return around;
  }
  return document.scrollingElement;
}

/** Scrolls until the line with the caret is where it was on the screen when the user clicked. */
export function keepLine(view: EditorView, { side, y }: LineAnchor): void {
  let line;
  try {
    line = view.coordsAtPos(view.state.selection.head, side);
  } catch {
    return;
  }
  const moved = (line.top + line.bottom) / 2 - y;
  if (Math.abs(moved) >= 1) scrollerAround(view.dom)?.scrollBy({ top: moved, behavior: 'instant' });
}
