import { scrollParentOf } from '#ui/list/scrollParentOf.ts';

/** The first segment of a drawn transcript that the user can see. */
export function firstShownSegment(transcript: HTMLElement): string | undefined {
  const scroller = scrollParentOf(transcript);
  const view = scroller?.getBoundingClientRect() ?? { top: 0, bottom: window.innerHeight };
  // The toolbar stays over the text that scrolls under it.
  const toolbar = scroller?.querySelector('[data-detail-toolbar]')?.getBoundingClientRect();
  const top = Math.max(0, view.top, toolbar?.bottom ?? 0);
  const bottom = Math.min(window.innerHeight, view.bottom);
  const rows = transcript.querySelectorAll<HTMLElement>('[data-segment-id]');
  return [...rows].find((row) => {
    const box = row.getBoundingClientRect();
    return box.bottom > top && box.top < bottom;
  })?.dataset.segmentId;
}
