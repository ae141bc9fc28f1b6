import {
  attachTreePainter,
  type TreePainterHandle,
} from '#features/summary/tree/attachTreePainter.ts';

/** Draws the lines of all trees in the copy, because a copied canvas is empty. */
export async function drawTrees(copy: Element): Promise<Map<Element, TreePainterHandle>> {
  const painters = new Map<Element, TreePainterHandle>();
  for (const flow of copy.querySelectorAll<HTMLElement>('[data-vl-tree="flow"]')) {
    for (const blank of flow.querySelectorAll('canvas[data-vl-tree-canvas]')) blank.remove();
    const painter = attachTreePainter(flow);
    if (painter) painters.set(flow, painter);
  }
  // The painters draw in the next frame, so wait for the end of that frame.
  if (painters.size > 0)
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  return painters;
}

/** Replaces the painted lines with SVG lines, which are sharp at every size. */
export function sharpenTrees(painters: ReadonlyMap<Element, TreePainterHandle>): void {
  for (const [flow, painter] of painters) {
    const lines = painter.toSvg();
    if (!lines) continue;
    painter.destroy();
    flow.prepend(lines);
  }
}
