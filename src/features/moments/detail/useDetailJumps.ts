import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { anchorsOfSource } from '#ui/textAnchors/transcriptAnchor.ts';
import { focusIfConnected, focusReturnTarget } from '#ui/environment/focusReturn.ts';
import { useSourceJump } from '../playback/useSourceJump.ts';
import {
  hasTranscriptContent,
  areLinesLoading,
  type DetailTab,
  readableTranscript,
} from './rules/content.ts';
import type { DetailAddress } from './useDetailAddress.ts';

interface DetailJumps {
  detail?: MomentDetail;
  address: DetailAddress;
  /** The segment to which the URL leads. */
  linked?: EditableTranscriptSegment;
  tab: DetailTab;
  setTab: (tab: DetailTab) => void;
  rootRef: RefObject<HTMLElement | null>;
  /** `time` is in milliseconds. */
  moveRecordingTo: (time: number) => void;
}

/**
 * Returns functions that jump from the summary to a passage of the transcript, and back. Also jumps to the passage in
 * the URL.
 */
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
  /** The button with which the user left the summary. */
  const leftBy = useRef<HTMLElement>(undefined);
  /** Set while the user returns to the summary, until it is visible. */
  const returnsTo = useRef<HTMLElement>(undefined);
  useEffect(() => {
    if (tab !== 'summary') return;
    focusIfConnected(returnsTo.current);
    returnsTo.current = undefined;
  }, [tab]);
  const segments = readableTranscript(detail)?.segments ?? [];
  const transcriptKnown = detail !== undefined && !areLinesLoading(detail);

  const jumpToSource = useSourceJump({
    enabled: hasTranscriptContent(detail),
    ready: transcriptKnown,
    scopeRef: rootRef,
    onJump() {
      setCanReturn(true);
      if (tab !== 'summary') return;
      setLeftStatement(true);
      leftBy.current = focusReturnTarget();
    },
    reveal: () => setTab('transcript'),
    onResolved({ dataset }) {
      const segment = segments.find(({ segment_id }) => segment_id === dataset.segmentId);
      if (segment) moveRecordingTo(segment.start_ms);
    },
  });

  // Jump to the passage in the URL only once, after the whole transcript has loaded.
  const { quote, segmentId, start } = address;
  const place = [segmentId, quote, start].join('\n');
  const followed = useRef('');
  const followLink = useEffectEvent(() => {
    if (followed.current === place) return;
    followed.current = place;
    const segment_id = linked?.segment_id ?? segmentId;
    // Search for the text as well, because a note has no separate row for each segment.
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
    /** Set after the user has jumped from a statement in the summary to the transcript. */
    leftStatement,
    // Opening the summary is enough, because each tab keeps its scroll position.
    returnToSummary() {
      returnsTo.current = leftBy.current;
      setTab('summary');
    },
  };
}
