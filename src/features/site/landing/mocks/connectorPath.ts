import type { MockNodeStep } from './mockSteps.ts';

/**
 * Returns the position and size of an element within the frame. Unlike `getBoundingClientRect`, this ignores transforms
 * of the running animations.
 */
function boxWithin(frame: HTMLElement, element: HTMLElement) {
  let left = 0;
  let top = 0;
  for (
    let around: Element | null = element;
    around instanceof HTMLElement && around !== frame;
    around = around.offsetParent
  ) {
    left += around.offsetLeft;
    top += around.offsetTop;
  }
  return { left, top, width: element.offsetWidth, height: element.offsetHeight };
}

/** Returns the SVG path of a curve from a line of the transcript to the point in the summary that was made from it. */
export function connectorPath(frame: HTMLElement, step: MockNodeStep): string | undefined {
  const line = frame.querySelector<HTMLElement>(`[data-line="${step.source}"]`);
  const node = frame.querySelector<HTMLElement>(`[data-node="${step.section}-${step.index}"]`);
  if (!line || !node) return undefined;
  const from = boxWithin(frame, line);
  const to = boxWithin(frame, node);
  const start = { x: from.left + from.width, y: from.top + from.height / 2 };
  const end = { x: to.left, y: to.top + 19 };
  const pull = Math.max(32, 0.55 * Math.abs(end.x - start.x));
  const points = [start.x + pull, start.y, end.x - pull, end.y, end.x, end.y];
  const written = points.map((value) => value.toFixed(1)).join(' ');
  return `M${start.x.toFixed(1)} ${start.y.toFixed(1)} C${written}`;
}
