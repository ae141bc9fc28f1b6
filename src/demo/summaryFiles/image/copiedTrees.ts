import {
  attachTreePainter,
  type TreePainterHandle,
} from '#features/summary/tree/attachTreePainter.ts';

/** Draws the lines of the copied trees. The copy itself has brought along blank canvases only. */
export async function drawTrees(copy: Element): Promise<Map<Element, TreePainterHandle>> {
  const painters = new Map<Element, TreePainterHandle>();
  for (const flow of copy.querySelectorAll<HTMLElement>('[data-vl-tree="flow"]')) {
    for (const blank of flow.querySelectorAll('canvas[data-vl-tree-canvas]')) blank.remove();
    const painter = attachTreePainter(flow);
    if (painter) painters.set(flow, painter);
  }
  // They are painted after the next frame.
  if (painters.size > 0)
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  return painters;
}

/** Puts lines that keep sharp at every size in place of the painted ones. */
export function sharpenTrees(painters: ReadonlyMap<Element, TreePainterHandle>): void {
  for (const [flow, painter] of painters) {
    const lines = painter.toSvg();
    if (!lines) continue;
    painter.destroy();
    flow.prepend(lines);
  }
}
