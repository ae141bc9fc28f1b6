import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';

/** What stands in the middle of the live transcript: there its reader goes on once the recording has ended. */
export function lineInSight(): TranscriptAnchor[] {
  const lines = [...document.querySelectorAll<HTMLElement>('article[data-segment-id]')];
  const { top = 0, height = 0 } = lines[0]?.closest('section')?.getBoundingClientRect() ?? {};
  const line = lines.find((each) => each.getBoundingClientRect().bottom > top + height / 2);
  const read = line ?? lines.at(-1);
  if (!read) return [];
  return [
    { kind: 'segment', segment_id: read.dataset.segmentId! },
    // The finished transcript may have been written anew.
    { kind: 'quote', text: read.querySelector('p')!.textContent },
  ];
}
