import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { anchorsOfSource } from '#ui/textAnchors/transcriptAnchor.ts';
import { useSourceJump } from '../playback/useSourceJump.ts';
import {
  hasTranscriptContent,
  linesAwaited,
  type DetailTab,
  readableTranscript,
} from './rules/content.ts';
import type { DetailAddress } from './useDetailAddress.ts';

interface DetailJumps {
  detail?: MomentDetail;
  address: DetailAddress;
  /** The segment that the address names. */
  linked?: EditableTranscriptSegment;
  tab: DetailTab;
  setTab: (tab: DetailTab) => void;
  rootRef: RefObject<HTMLElement | null>;
  /** In milliseconds. */
  moveRecordingTo: (time: number) => void;
}

/** Leads from the summary, or from a link, to the words in the transcript, and back. */
export function useDetailJumps({
  detail,
  address,
  linked,
  tab,
  setTab,
  rootRef,
  moveRecordingTo,
}: DetailJumps) {
  const [canReturnToSummary, setCanReturn] = useState(false);
  const [leftStatement, setLeftStatement] = useState(false);
  if (leftStatement && tab === 'summary') setLeftStatement(false);
  const segments = readableTranscript(detail)?.segments ?? [];
  const transcriptKnown = detail !== undefined && !linesAwaited(detail);

  const jumpToSource = useSourceJump({
    enabled: hasTranscriptContent(detail),
    ready: transcriptKnown,
    scopeRef: rootRef,
    onJump() {
      setCanReturn(true);
      if (tab === 'summary') setLeftStatement(true);
    },
    reveal: () => setTab('transcript'),
    onResolved({ dataset }) {
      const segment = segments.find(({ segment_id }) => segment_id === dataset.segmentId);
      if (segment) moveRecordingTo(segment.start_ms);
    },
  });

  // The place is looked for once, when the whole transcript is there.
  const { quote, segmentId, start } = address;
  const place = [segmentId, quote, start].join('\n');
  const followed = useRef('');
  const followLink = useEffectEvent(() => {
    if (followed.current === place) return;
    followed.current = place;
    const segment_id = linked?.segment_id ?? segmentId;
    // A note is shown as it was written, without rows for its segments.
    const text = quote || (linked?.text ?? '');
    const anchors = anchorsOfSource({ text, locator: { kind: 'transcript', segment_id } });
    if (anchors.length > 0) jumpToSource!(anchors);
  });
  const canJump = jumpToSource !== undefined;
  useEffect(() => {
    if (transcriptKnown && canJump) followLink();
  }, [transcriptKnown, canJump, place]);

  return {
    jumpToSource,
    canReturnToSummary,
    /** The user reads the words behind a statement of the summary. */
    leftStatement,
    // Each tab keeps its place.
    returnToSummary: () => setTab('summary'),
  };
}
