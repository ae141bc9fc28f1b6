import { inDocumentTurn } from '#features/summary/documents/documentTurns.ts';
import type { Save, SaveOutcome } from '#features/summary/edit/autosave.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useMomentStore } from '../../momentStore.ts';
import { transcriptsApi } from '#records/transcripts/api.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
  TranscriptEditInput,
} from '#records/transcripts/editableTranscript.ts';

/** The edits that bring a text into a transcript. */
export type TranscriptEditsOf = (
  segments: readonly EditableTranscriptSegment[],
  text: string,
) => TranscriptEditInput[];

/** The name under which the writers of a transcript take turns. */
export const transcriptTurn = (momentId: number): string => `transcript:${momentId}`;

export const isTranscriptConflict = (failure: unknown): boolean =>
  errorCode(failure) === 'MOMENT_TRANSCRIPT_CONFLICT';

const isMade = (segments: readonly EditableTranscriptSegment[], edit: TranscriptEditInput) =>
  edit.kind === 'delete'
    ? segments.every(({ segment_id }) => segment_id !== edit.segment_id)
    : segments.some(
        ({ segment_id, text }) =>
          text.trim() === edit.text.trim() && (!edit.segment_id || segment_id === edit.segment_id),
      );

const textOf = (segments: readonly EditableTranscriptSegment[], id: string) =>
  segments.find(({ segment_id }) => segment_id === id)?.text;

/** Saves a text into a transcript again and again, each time on top of the save before. */
export function createTranscriptSaver(
  momentId: number,
  opened: EditableTranscript,
  editsOf: TranscriptEditsOf,
): Save {
  const { updateMomentTranscript } = useMomentStore.getState();
  let current = opened;
  /** What was sent since the last answer: it may have been saved all the same. */
  let unanswered: TranscriptEditInput[][] = [];

  /** Whether others have changed nothing that these edits change. */
  function isElsewhere(
    { segments }: EditableTranscript,
    edits: TranscriptEditInput[],
    text: string,
  ) {
    const isLeftAlone = edits.every(
      ({ segment_id: id }) => !id || textOf(segments, id) === textOf(current.segments, id),
    );
    return isLeftAlone && JSON.stringify(editsOf(segments, text)) === JSON.stringify(edits);
  }

  /** Whether the text can be saved on top of the newest transcript without undoing what others have written. */
  function canGoOnFrom(
    newest: EditableTranscript,
    edits: TranscriptEditInput[],
    text: string,
  ): boolean {
    if (newest.revision <= current.revision) return false;
    // The answer may have been lost, not the save.
    const isOurs =
      newest.revision === current.revision + 1 &&
      unanswered.some((each) => each.every((edit) => isMade(newest.segments, edit)));
    return isOurs || isElsewhere(newest, edits, text);
  }

  async function send(text: string): Promise<SaveOutcome> {
    const edits = editsOf(current.segments, text);
    unanswered.push(edits);
    try {
      current = await updateMomentTranscript(momentId, edits, current.revision);
    } catch (failure) {
      if (!isTranscriptConflict(failure)) return 'error';
      const newest = await transcriptsApi.getMomentTranscript(momentId).catch(() => undefined);
      // What others have written is seen at the next attempt.
      if (newest === undefined) return 'error';
      if (!newest || !canGoOnFrom(newest, edits, text)) return 'conflict';
      // Sent once more, it also reaches whoever shows the transcript.
      current = newest;
      unanswered = [];
      return send(text);
    }
    unanswered = [];
    return 'saved';
  }

  return (text) => inDocumentTurn(transcriptTurn(momentId), () => send(text));
}
