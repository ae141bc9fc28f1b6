import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { useKeptWords } from '#ui/saving/useKeptWords.tsx';
import { releaseEarlierHolds, releaseKeyboardHolds } from '#ui/markdownEditor/keyboardHold.ts';
import { useMomentStore } from '../../momentStore.ts';
import type { EditableTranscript } from '#records/transcripts/editableTranscript.ts';
import { spokenSegments } from '../transcriptRows.ts';
import { firstShownSegment } from './firstShownSegment.ts';
import type { EditedSegment } from './TranscriptSegmentEditor.tsx';
import { transcriptTurn } from './transcriptSaver.ts';
import type { EditingResult } from '#ui/saving/useEnding.ts';

interface SegmentEditingOptions {
  momentId: number;
  transcript: EditableTranscript;
  /** Around the rows. */
  rootRef: RefObject<HTMLElement | null>;
  /** The page wants a text to be edited. */
  editing: boolean;
  /** Tells the page that one is edited. Absent where nothing may be. */
  onEdit?: () => void;
  onClosed: (result: EditingResult) => Promise<unknown>;
}

interface Request {
  segmentId: string;
  offset?: number;
}

/** Which segment of a transcript is edited. On the way from one to the next, the first is saved. */
export function useSegmentEditing({
  momentId,
  transcript,
  rootRef,
  editing,
  onEdit,
  onClosed,
}: SegmentEditingOptions) {
  const [edited, setEdited] = useState<EditedSegment>();
  const keepWords = useKeptWords();
  const next = useRef<Request>(undefined);
  const hasSaved = useRef(false);

  function open({ segmentId, offset }: Request): boolean {
    const { currentDetail } = useMomentStore.getState();
    const isShown = currentDetail?.moment.id === momentId;
    // The save of the segment before has made a newer one.
    const newest = (isShown && currentDetail.editable_transcript) || transcript;
    const segment = newest.segments.find(({ segment_id }) => segment_id === segmentId);
    if (!segment) return false;
    setEdited({ transcript: newest, segment, offset });
    return true;
  }
  function openNext(): boolean {
    const request = next.current;
    next.current = undefined;
    return request !== undefined && open(request);
  }

  function edit(segmentId: string, offset?: number): void {
    if (!onEdit) return;
    keepWords(releaseEarlierHolds());
    if (edited) {
      next.current = { segmentId, offset };
      // What was typed for the next editor has no place where this one stays open.
      void finishDocumentEditing(transcriptTurn(momentId)).then(
        (isFinished) => isFinished || keepWords(releaseKeyboardHolds()),
      );
    } else if (open({ segmentId, offset })) onEdit();
  }

  async function close({ reload, saved }: EditingResult): Promise<void> {
    hasSaved.current ||= saved;
    if (reload) next.current = undefined;
    else if (openNext()) return;
    await onClosed({ reload, saved: hasSaved.current });
    hasSaved.current = false;
    // The user may have clicked another text meanwhile.
    if (openNext()) onEdit?.();
    else setEdited(undefined);
  }

  const openShown = useEffectEvent(() => {
    if (edited) return;
    keepWords(releaseKeyboardHolds());
    const segmentId =
      firstShownSegment(rootRef.current!) ?? spokenSegments(transcript)[0]?.segment_id;
    if (segmentId === undefined || !open({ segmentId }))
      void onClosed({ reload: false, saved: false });
  });
  useEffect(() => {
    if (editing) openShown();
  }, [editing]);

  return { edited, edit, close };
}
