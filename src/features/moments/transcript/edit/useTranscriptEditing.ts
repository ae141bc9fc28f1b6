import { type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { laidOutRows } from '#ui/list/laidOutRows.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import type { EditingResult } from '#ui/saving/useCloseAfterSave.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import { readableTranscript } from '../../detail/rules/content.ts';
import { useMomentStore } from '../../momentStore.ts';
import { openDetail } from '../../store/state.ts';
import { spokenSegments } from '../transcriptRows.ts';
import type { EditedSegment } from './TranscriptSegmentEditor.tsx';

/** Returns the id of the first segment that is visible on the screen. */
function firstShownSegment(transcript: HTMLElement): string | undefined {
  const scroller = scrollParentOf(transcript);
  const view = scroller?.getBoundingClientRect() ?? { top: 0, bottom: window.innerHeight };
  // Ignore segments under the sticky toolbar, because it covers the top of the text.
  const toolbar = scroller?.querySelector('[data-detail-toolbar]')?.getBoundingClientRect();
  const top = Math.max(0, view.top, toolbar?.bottom ?? 0);
  const bottom = Math.min(window.innerHeight, view.bottom);
  const rows = laidOutRows(transcript.querySelectorAll<HTMLElement>('[data-segment-id]'));
  return rows.find((row) => {
    const box = row.getBoundingClientRect();
    return box.bottom > top && box.top < bottom;
  })?.dataset.segmentId;
}

/** What the user is editing: some lines, all lines, or a whole text. */
type Edited =
  /** The user writes in the last line, and the others are being saved. */
  | { kind: 'lines'; lines: readonly EditedSegment[] }
  /** All lines of a transcript. The editor scrolls to the given segment. */
  | { kind: 'all'; firstSegmentId?: string }
  /** A text that the user wrote, with the position of the click and the revision that the editor has opened. */
  | { kind: 'text'; at?: CaretTarget; revision?: number };

const noResult: EditingResult = { reload: false, saved: false };

/** Returns the open lines except the given one. */
const linesBeside = (edited: Edited | undefined, segmentId: string): EditedSegment[] =>
  edited?.kind === 'lines'
    ? edited.lines.filter(({ segment }) => segment.segment_id !== segmentId)
    : [];

interface TranscriptEditingOptions {
  momentId: number;
  /** Element of the moment page. */
  rootRef: RefObject<HTMLElement | null>;
  /** Called after the last open editor has closed, with the results of all editors. */
  onClosed: (result: EditingResult) => void;
}

/** Returns which part of a transcript is being edited, and functions that open and close the editors. */
export function useTranscriptEditing({ momentId, rootRef, onClosed }: TranscriptEditingOptions) {
  const [edited, setEdited] = useState<Edited>();
  const transcriptRef = useRef<HTMLDivElement>(null);
  /** The results of the editors that have closed while others stayed open. */
  const results = useRef(noResult);

  /** Reads the transcript from the store, because other lines may have been saved since the last render. */
  const newestTranscript = () =>
    readableTranscript(openDetail(useMomentStore.getState(), momentId));

  function editLine(segmentId: string, offset?: number): void {
    const transcript = newestTranscript();
    const segment = transcript?.segments.find(({ segment_id }) => segment_id === segmentId);
    if (!transcript || !segment) return;
    setEdited((now) => ({
      kind: 'lines',
      lines: [...linesBeside(now, segmentId), { transcript, segment, offset }],
    }));
  }

  return {
    transcriptRef,
    edited,

    /** Opens the editor of a text. An editor that is already open is replaced by one with the newest text. */
    editText(at?: CaretTarget): void {
      // `close` isn't called for a replaced editor, so note here that it may have saved something.
      if (edited) results.current = { reload: false, saved: true };
      setEdited({ kind: 'text', at, revision: newestTranscript()?.revision });
    },

    editLine,

    editShownLine(): void {
      const segmentId =
        firstShownSegment(transcriptRef.current!) ??
        spokenSegments(newestTranscript())[0]?.segment_id;
      if (segmentId !== undefined) editLine(segmentId);
    },

    /** Closes the editor of a line, or of a whole text if no line is given. */
    close({ reload, saved }: EditingResult, segmentId = ''): void {
      const lines = linesBeside(edited, segmentId);
      const all = {
        reload: reload || results.current.reload,
        saved: saved || results.current.saved,
      };
      const isLast = lines.length === 0;
      results.current = isLast ? noResult : all;
      setEdited(isLast ? undefined : { kind: 'lines', lines });
      if (isLast) onClosed(all);
    },

    editAllLines: () =>
      setEdited({ kind: 'all', firstSegmentId: firstShownSegment(transcriptRef.current!) }),

    endEditingAllLines(): void {
      const lines = rootRef.current?.querySelector<HTMLElement>('.vl-detail__reading');
      // The user has left the page while the lines were being saved.
      if (!lines) return;
      const segment_id = firstShownSegment(lines);
      flushSync(() => setEdited(undefined));
      if (segment_id === undefined) return;
      void revealTranscriptAnchor([{ kind: 'segment', segment_id }]).then((row) =>
        row?.scrollIntoView({ block: 'center', behavior: 'instant' }),
      );
    },
  };
}

export type TranscriptEditing = ReturnType<typeof useTranscriptEditing>;
