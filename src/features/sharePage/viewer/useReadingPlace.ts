import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { scrollToStay } from '#features/moments/playback/scrollToStay.ts';
import { laidOutRows } from '#ui/list/laidOutRows.ts';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import type { ShareTabs } from './shareTabs.ts';

/** Returns two ways to find the transcript line in the middle of the screen: its id and its text. */
function lineInSight(): TranscriptAnchor[] {
  const lines = laidOutRows(document.querySelectorAll<HTMLElement>('[data-segment-id]'));
  const { top = 0, bottom = 0 } = lines[0]?.closest('section')?.getBoundingClientRect() ?? {};
  const middle = (Math.max(top, 0) + Math.min(bottom, innerHeight)) / 2;
  const line = lines.find((each) => each.getBoundingClientRect().bottom > middle) ?? lines.at(-1);
  if (!line) return [];
  return [
    { kind: 'segment', segment_id: line.dataset.segmentId! },
    // The finished transcript may have other ids, but the same text.
    { kind: 'quote', text: line.querySelector('p')?.textContent ?? '' },
  ];
}

/**
 * Keeps the reading position when the finished transcript replaces the live one: stores the visible line on unmount,
 * and scrolls to it on mount.
 */
export function useReadingPlace({ tab, placeRef }: Pick<ShareTabs, 'tab' | 'placeRef'>): void {
  const restorePlace = useEffectEvent(async () => {
    if (tab !== 'transcript' || !placeRef) return;
    const line = await revealTranscriptAnchor(placeRef.current);
    if (line) void scrollToStay(line, 'center');
  });
  const storePlace = useEffectEvent(() => {
    if (placeRef) placeRef.current = tab === 'transcript' ? lineInSight() : [];
  });
  useEffect(() => void restorePlace(), []);
  // The cleanup of a layout effect runs before the lines are removed from the page.
  useLayoutEffect(() => () => storePlace(), []);
}
