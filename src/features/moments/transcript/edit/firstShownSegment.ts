import { scrollParentOf } from '#ui/list/scrollParentOf.ts';

/** The first segment of a drawn transcript that the user can see. */
export function firstShownSegment(transcript: HTMLElement): string | undefined {
  const scroller = scrollParentOf(transcript);
  const view = scroller?.getBoundingClientRect() ?? { top: 0, bottom: window.innerHeight };
  const [top, bottom] = [Math.max(0, view.top), Math.min(window.innerHeight, view.bottom)];
  const rows = transcript.querySelectorAll<HTMLElement>('[data-segment-id]');
  return [...rows].find((row) => {
    const box = row.getBoundingClientRect();
    return box.bottom > top && box.top < bottom;
  })?.dataset.segmentId;
}
