import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { scrollToStay } from '#features/moments/playback/scrollToStay.ts';
import { laidOutRows } from '#ui/list/laidOutRows.ts';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import type { ShareTabs } from './shareTabs.ts';

/** The line in the middle of what is seen of a transcript. */
function lineInSight(): TranscriptAnchor[] {
  const lines = laidOutRows(document.querySelectorAll<HTMLElement>('[data-segment-id]'));
  const { top = 0, bottom = 0 } = lines[0]?.closest('section')?.getBoundingClientRect() ?? {};
  const middle = (Math.max(top, 0) + Math.min(bottom, innerHeight)) / 2;
  const line = lines.find((each) => each.getBoundingClientRect().bottom > middle) ?? lines.at(-1);
  if (!line) return [];
  return [
    { kind: 'segment', segment_id: line.dataset.segmentId! },
    // The finished transcript may have been written anew.
    { kind: 'quote', text: line.querySelector('p')?.textContent ?? '' },
  ];
}

/** Lets whoever reads a transcript go on at the same line when the next form of it takes its place. */
export function useReadingPlace({ tab, placeRef }: Pick<ShareTabs, 'tab' | 'placeRef'>): void {
  const goOn = useEffectEvent(async () => {
    if (tab !== 'transcript' || !placeRef) return;
    const line = await revealTranscriptAnchor(placeRef.current);
    if (line) void scrollToStay(line, 'center');
  });
  const leave = useEffectEvent(() => {
    if (placeRef) placeRef.current = tab === 'transcript' ? lineInSight() : [];
  });
  useEffect(() => void goOn(), []);
  // The lines are still on the page by then.
  useLayoutEffect(() => () => leave(), []);
}
