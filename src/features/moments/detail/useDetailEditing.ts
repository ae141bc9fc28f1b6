/*
 * Keeps track of which text of a moment is open for editing, and keeps the reading place across
 * batch editing of the transcript. Starting stores the first shown segment for the editor, and
 * ending measures the place anew and scrolls back to it.
 */
import { type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import { firstShownSegment } from '../transcript/edit/firstShownSegment.ts';
import type { TranscriptEditMode } from '../transcript/TranscriptTabBody.tsx';

/** Which text of a moment is being edited. The place in it stays the same. */
export function useDetailEditing(rootRef: RefObject<HTMLElement | null>) {
  const [summaryOpen, setSummaryOpen] = useState(false);
  const [transcriptMode, setTranscriptMode] = useState<TranscriptEditMode>();
  const [firstSegmentId, setFirstSegmentId] = useState<string>();
  const transcriptRef = useRef<HTMLDivElement>(null);
  return {
    transcriptRef,
    summaryOpen,
    setSummaryOpen,
    transcriptMode,
    setTranscriptMode,
    firstSegmentId,
    editAllLines() {
      setFirstSegmentId(firstShownSegment(transcriptRef.current!));
      setTranscriptMode('batch');
    },
    endEditingAllLines() {
      const lines = rootRef.current!.querySelector<HTMLElement>('.vl-detail__reading')!;
      const segment_id = firstShownSegment(lines);
      // The segment is measured above while the edited lines are still rendered. `flushSync` then
      // puts the reading view into the DOM before its row is searched for. With no segment,
      // editing still ends, but nothing scrolls.
      flushSync(() => setTranscriptMode(undefined));
      if (segment_id === undefined) return;
      void revealTranscriptAnchor([{ kind: 'segment', segment_id }]).then((row) =>
        row?.scrollIntoView({ block: 'center', behavior: 'instant' }),
      );
    },
  };
}
