import { type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { laidOutRows } from '#ui/list/laidOutRows.ts';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import { releaseEarlierHolds, releaseKeyboardHolds } from '#ui/markdownEditor/keyboardHold.ts';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import type { EditingResult } from '#ui/saving/useCloseAfterSave.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import { readableTranscript } from '../../detail/rules/content.ts';
import { useMomentStore } from '../../momentStore.ts';
import { openDetail } from '../../store/state.ts';
import { spokenSegments } from '../transcriptRows.ts';
import type { EditedSegment } from './TranscriptSegmentEditor.tsx';
import { transcriptDocumentId } from './transcriptSaver.ts';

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

/** What the user is editing: a line, all lines, or a whole text. */
type Edited =
  | { kind: 'line'; line: EditedSegment }
  /** All lines of a transcript. The editor scrolls to the given segment. */
  | { kind: 'all'; firstSegmentId?: string }
  /** A text that the user wrote, with the position of the click. */
  | { kind: 'text'; at?: CaretTarget };

interface Request {
  segmentId: string;
  offset?: number;
}

interface TranscriptEditingOptions {
  momentId: number;
  /** Element of the moment page. */
  rootRef: RefObject<HTMLElement | null>;
  /** Called after the editor of a line or text has closed and no other editor opens. */
  onClosed: (result: EditingResult) => Promise<unknown>;
}

/** Returns which part of a transcript is being edited, and functions that open and close the editors. */
export function useTranscriptEditing({ momentId, rootRef, onClosed }: TranscriptEditingOptions) {
  const [edited, setEdited] = useState<Edited>();
  const transcriptRef = useRef<HTMLDivElement>(null);
  const keepWords = useUnsavedTextToast();
  const next = useRef<Request>(undefined);
  const hasSaved = useRef(false);

  function open({ segmentId, offset }: Request): boolean {
    // Read the transcript from the store, because saving the previous line has changed it.
    const transcript = readableTranscript(openDetail(useMomentStore.getState(), momentId));
    const segment = transcript?.segments.find(({ segment_id }) => segment_id === segmentId);
    if (!transcript || !segment) return false;
    setEdited({ kind: 'line', line: { transcript, segment, offset } });
    return true;
  }

  function openNext(): boolean {
    const request = next.current;
    next.current = undefined;
    return request !== undefined && open(request);
  }

  return {
    transcriptRef,
    edited,

    editText: (at?: CaretTarget) => setEdited({ kind: 'text', at }),

    editLine(segmentId: string, offset?: number): void {
      keepWords(releaseEarlierHolds());
      if (!edited) {
        open({ segmentId, offset });
        return;
      }
      next.current = { segmentId, offset };
      // If the current editor can't be closed, offer the text that was typed for the next editor for copying.
      finishDocumentEditing(transcriptDocumentId(momentId)).catch(() =>
        keepWords(releaseKeyboardHolds()),
      );
    },

    editShownLine(): void {
      keepWords(releaseKeyboardHolds());
      const transcript = readableTranscript(openDetail(useMomentStore.getState(), momentId));
      const segmentId =
        firstShownSegment(transcriptRef.current!) ?? spokenSegments(transcript)[0]?.segment_id;
      if (segmentId !== undefined) open({ segmentId });
    },

    async close({ reload, saved }: EditingResult): Promise<void> {
      hasSaved.current ||= saved;
      if (reload) next.current = undefined;
      else if (openNext()) return;
      await onClosed({ reload, saved: hasSaved.current });
      hasSaved.current = false;
      // Open the next editor if the user has clicked another text while `onClosed` was running.
      if (!openNext()) setEdited(undefined);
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
