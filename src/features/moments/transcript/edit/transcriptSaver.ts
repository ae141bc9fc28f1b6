import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { AutosaveOptions } from '#ui/saving/autosave.ts';
import { createSharedTextSaver } from '#ui/saving/sharedTextSaver.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useMomentStore } from '../../momentStore.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { type AutosaveController, useAutosave } from '#ui/saving/useAutosave.ts';
import { transcriptEdits } from './sourceTextEdits.ts';

/** The name under which the writers of a transcript take turns. */
export const transcriptTurn = (momentId: number): string => `transcript:${momentId}`;

export const isTranscriptConflict = (failure: unknown): boolean =>
  errorCode(failure) === 'MOMENT_TRANSCRIPT_CONFLICT';

interface WrittenTranscript {
  momentId: number;
  /** As it was when the writing began. */
  transcript: EditableTranscript;
  /** The only line that is written. Without it, the whole transcript is one text. */
  segmentId?: string;
}

/** Saves a text into a transcript while others may write there, too. */
function createTranscriptSaver({ momentId, transcript, segmentId }: WrittenTranscript) {
  const { updateMomentTranscript, refreshTranscript } = useMomentStore.getState();
  // A page that is closed has no time left to load how to save.
  void preloadApi(transcriptsApi);
  function textOf({ segments }: EditableTranscript): string | undefined {
    const written = segments.filter(({ segment_id }) => (segmentId ?? segment_id) === segment_id);
    const texts = written.map(({ text }) => text.replaceAll(/\r\n?/g, '\n'));
    return texts.length > 0 ? texts.join('\n\n') : undefined;
  }
  const { save, readChanges, basis } = createSharedTextSaver<
    EditableTranscript,
    TranscriptEditInput[]
  >({
    opened: transcript,
    textOf,
    revisionOf: ({ revision }) => revision,
    changeFor: (version, text) => transcriptEdits(version, text, segmentId),
    send: (edits, { revision }, key) => updateMomentTranscript(momentId, edits, revision, key),
    isOutdated: isTranscriptConflict,
    readNewest: () => refreshTranscript(momentId),
  });
  const inTurn = <Result>(work: () => Promise<Result>) =>
    withDocumentLock(transcriptTurn(momentId), work);
  return {
    save: (text: string) => inTurn(() => save(text)),
    // The lines of a recording are too many to be read again and again.
    readChanges: segmentId === undefined ? () => inTurn(readChanges) : undefined,
    place: {
      kind: 'transcript',
      momentId,
      ...(segmentId && { segmentId }),
      /** What the words are written over. */
      get revision() {
        return basis();
      },
    },
  };
}

/** Saves what an editor holds into a transcript while its user writes, and brings in what others write. */
export const useTranscriptAutosave = (
  written: WrittenTranscript,
  editor: Pick<AutosaveOptions, 'readValue' | 'showValue'>,
): AutosaveController =>
  useAutosave({ ...editor, createSaver: () => createTranscriptSaver(written) });
