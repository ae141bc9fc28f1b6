import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SaveValue } from '#ui/saving/autosave.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useMomentStore } from '../../momentStore.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { type AutosaveController, useAutosave } from '#ui/saving/useAutosave.ts';
import { segmentsText, type TranscriptText, wholeText } from './transcriptText.ts';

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

/** Saves a text into a transcript while others may write there, too. */
function createTranscriptSaver(
  momentId: number,
  opened: EditableTranscript,
  { editsOf, isBeside }: TranscriptText,
): SaveValue {
  const { updateMomentTranscript } = useMomentStore.getState();
  // A page that is closed has no time left to load how to save.
  void preloadApi(transcriptsApi);
  const save = saveBesideOthers<EditableTranscript, TranscriptEditInput[]>({
    opened,
    changeFor: ({ segments }, text) => editsOf(segments, text),
    send: (edits, { revision }) => updateMomentTranscript(momentId, edits, revision),
    async readNewer(known, failure) {
      if (!isTranscriptConflict(failure)) return undefined;
      const newest = await transcriptsApi.getMomentTranscript(momentId);
      return newest ?? { ...known, segments: [] };
    },
    isMadeBy: (edits, { revision, segments }, known) =>
      revision === known.revision + 1 && edits.every((edit) => isMade(segments, edit)),
    goOnFrom: (newest, known, text) =>
      newest.revision > known.revision && isBeside(newest, known, text) ? newest : undefined,
  });
  return (text) => withDocumentLock(transcriptTurn(momentId), () => save(text));
}

/** Saves what an editor holds into a transcript while its user writes. */
export const useTranscriptAutosave = (
  momentId: number,
  transcript: EditableTranscript,
  readText: () => string,
  editsOf: Parameters<typeof segmentsText>[0],
  /** The only line that is edited. */
  segmentId?: string,
): AutosaveController =>
  useAutosave({
    createSave: () => createTranscriptSaver(momentId, transcript, segmentsText(editsOf)),
    readValue: readText,
    place: { kind: 'transcript', momentId, ...(segmentId && { segmentId }) },
  });

/** Saves a text that is the whole transcript. */
export const useSourceTextAutosave = (
  momentId: number,
  transcript: EditableTranscript,
  markdown: string,
  readText: () => string,
): AutosaveController =>
  useAutosave({
    createSave: () => createTranscriptSaver(momentId, transcript, wholeText(transcript, markdown)),
    readValue: readText,
    place: { kind: 'transcript', momentId },
  });
