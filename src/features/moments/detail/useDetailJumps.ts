import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useSourceJump } from '../playback/useSourceJump.ts';
import {
  hasTranscriptContent,
  linesAwaited,
  type DetailTab,
  readableTranscript,
  transcriptSegmentForQuote,
} from './rules/content.ts';
import type { DetailAddress } from './useDetailAddress.ts';

interface DetailJumps {
  detail?: MomentDetail;
  address: DetailAddress;
  setTab: (tab: DetailTab) => void;
  rootRef: RefObject<HTMLElement | null>;
  /** In milliseconds. */
  moveRecordingTo: (time: number) => void;
}

/** Leads from the summary, or from a link, to the words in the transcript, and back. */
export function useDetailJumps({ detail, address, setTab, rootRef, moveRecordingTo }: DetailJumps) {
  const [canReturnToSummary, setCanReturn] = useState(false);
  const segments = readableTranscript(detail)?.segments ?? [];
  const transcriptKnown = detail !== undefined && !linesAwaited(detail);

  const jumpToSource = useSourceJump({
    enabled: hasTranscriptContent(detail),
    ready: transcriptKnown,
    scopeRef: rootRef,
    onJump: () => setCanReturn(true),
    reveal: () => setTab('transcript'),
    onResolved({ dataset }) {
      const segment = segments.find(({ segment_id }) => segment_id === dataset.segmentId);
      if (segment) moveRecordingTo(segment.start_ms);
    },
  });

  // The words are looked for once, when the whole transcript is there.
  const { quote, segmentId } = address;
  const led = useRef({ quote: '', segmentId: '' });
  const followLink = useEffectEvent(() => {
    if (!jumpToSource) return;
    if (quote && led.current.quote !== quote) {
      const segment = transcriptSegmentForQuote(segments, quote);
      jumpToSource([
        segment
          ? { kind: 'segment', segment_id: segment.segment_id }
          : { kind: 'quote', text: quote },
      ]);
    }
    if (segmentId && led.current.segmentId !== segmentId)
      jumpToSource([{ kind: 'segment', segment_id: segmentId }]);
    led.current = { quote, segmentId };
  });
  const canJump = jumpToSource !== undefined;
  useEffect(() => {
    if (transcriptKnown && canJump) followLink();
  }, [transcriptKnown, canJump, quote, segmentId]);

  return {
    jumpToSource,
    canReturnToSummary,
    // Each tab keeps its place.
    returnToSummary: () => setTab('summary'),
  };
}
