import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { focusIfConnected, focusReturnTarget } from '#ui/environment/focusReturn.ts';
import { anchorsOfSource } from '#ui/textAnchors/transcriptAnchor.ts';
import { type JumpToSource, useSourceJump } from '../playback/useSourceJump.ts';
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

/** Lets the user return to the place in the summary from which they have jumped to the transcript. */
function useReturnToSummary(tab: DetailTab, setTab: (tab: DetailTab) => void) {
  const [canReturnToSummary, setCanReturn] = useState(false);
  const [leftStatement, setLeftStatement] = useState(false);
  if (leftStatement && tab === 'summary') setLeftStatement(false);
  /** The button in the summary with which the user has jumped. */
  const pressedButton = useRef<HTMLElement>(undefined);
  /** The button that gets the focus as soon as the summary is visible again. */
  const buttonToFocus = useRef<HTMLElement>(undefined);
  useEffect(() => {
    if (tab !== 'summary') return;
    focusIfConnected(buttonToFocus.current);
    buttonToFocus.current = undefined;
  }, [tab]);
  return {
    canReturnToSummary,
    /** Set after the user has jumped from a statement in the summary to the transcript. */
    leftStatement,
    /** Call this before each jump. */
    rememberPlace() {
      setCanReturn(true);
      if (tab !== 'summary') return;
      setLeftStatement(true);
      pressedButton.current = focusReturnTarget();
    },
    // Opening the summary is enough, because each tab keeps its scroll position.
    returnToSummary() {
      buttonToFocus.current = pressedButton.current;
      setTab('summary');
    },
  };
}

/** Jumps to the passage in the URL, once for each URL. `jump` is undefined until the whole transcript has loaded. */
function useJumpToLink(
  { quote, segmentId, start }: DetailAddress,
  linked?: EditableTranscriptSegment,
  jump?: JumpToSource,
): void {
  const link = [segmentId, quote, start].join('\n');
  const lastLink = useRef('');
  const jumpOnce = useEffectEvent(() => {
    if (lastLink.current === link) return;
    lastLink.current = link;
    const segment_id = linked?.segment_id ?? segmentId;
    // Search for the text as well, because a note has no separate row for each segment.
    const text = quote || (linked?.text ?? '');
    const anchors = anchorsOfSource({ text, locator: { kind: 'transcript', segment_id } });
    if (anchors.length > 0) jump!(anchors);
  });
  const canJump = jump !== undefined;
  useEffect(() => {
    if (canJump) jumpOnce();
  }, [canJump, link]);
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
  const { rememberPlace, ...wayBack } = useReturnToSummary(tab, setTab);
  const segments = readableTranscript(detail)?.segments ?? [];
  const hasAllLines = detail !== undefined && !areLinesLoading(detail);

  const jumpToSource = useSourceJump({
    enabled: hasTranscriptContent(detail),
    ready: hasAllLines,
    scopeRef: rootRef,
    onJump: rememberPlace,
    reveal: () => setTab('transcript'),
    onResolved({ dataset }) {
      const segment = segments.find(({ segment_id }) => segment_id === dataset.segmentId);
      if (segment) moveRecordingTo(segment.start_ms);
    },
  });
  useJumpToLink(address, linked, hasAllLines ? jumpToSource : undefined);
  return { jumpToSource, ...wayBack };
}
