import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { createSharedTextSaver } from '#ui/saving/sharedTextSaver.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useMomentStore } from '../../momentStore.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { transcriptEdits } from './sourceTextEdits.ts';
import { mergeTranscriptLines, transcriptLines } from './transcriptLines.ts';

/** The name under which the writers of a transcript take turns. */
export const transcriptTurn = (momentId: number): string => `transcript:${momentId}`;

const isConflict = (failure: unknown): boolean =>
  errorCode(failure) === 'MOMENT_TRANSCRIPT_CONFLICT';

interface WrittenTranscript {
  momentId: number;
  /** As it was when the writing began. */
  transcript: EditableTranscript;
}

interface WrittenText extends WrittenTranscript {
  /** The only line that is written. Without it, the whole transcript is one text. */
  segmentId?: string;
}

/** Saves a text into a transcript while others may write there, too. */
function createTranscriptSaver(
  { momentId, transcript }: WrittenTranscript,
  text: {
    textOf: (version: EditableTranscript) => string | undefined;
    changeFor: (version: EditableTranscript, text: string) => TranscriptEditInput[];
  },
) {
  const { updateMomentTranscript, refreshTranscript } = useMomentStore.getState();
  // A page that is closed has no time left to load how to save.
  void preloadApi(transcriptsApi);
  let newest = transcript;
  const saver = createSharedTextSaver<EditableTranscript, TranscriptEditInput[]>({
    ...text,
    opened: transcript,
    revisionOf: ({ revision }) => revision,
    async send(edits, { revision }, key) {
      newest = await updateMomentTranscript(momentId, edits, revision, key);
      return newest;
    },
    isOutdated: isConflict,
    async readNewest(signal) {
      const read = await refreshTranscript(momentId, signal);
      newest = read ?? newest;
      return read;
    },
  });
  return {
    ...saver,
    newest: () => newest,
    inTurn: <Result>(work: () => Promise<Result>) =>
      withDocumentLock(transcriptTurn(momentId), work),
  };
}

/** Saves a text into a transcript while its user writes, and brings in what others write. */
export function createTextSaver({ segmentId, ...written }: WrittenText) {
  const { save, readChanges, basis, inTurn } = createTranscriptSaver(written, {
    textOf({ segments, user_edited }) {
      const lines = segments.filter(({ segment_id }) => (segmentId ?? segment_id) === segment_id);
      const texts = lines.map(({ text }) => text.replaceAll(/\r\n?/g, '\n'));
      if (texts.length === 0) return undefined;
      // Until somebody edits it, a text is shown as it came, with other empty lines: what is written is never the same.
      const isAsItCame = segmentId === undefined && !user_edited;
      return texts.join('\n\n') + (isAsItCame ? '\n' : '');
    },
    changeFor: (version, text) => transcriptEdits(version, text, segmentId),
  });
  return {
    save: (text: string) => inTurn(() => save(text)),
    // The lines of a recording are too many to be read again and again.
    readChanges:
      segmentId === undefined
        ? (signal: AbortSignal) => inTurn(() => readChanges(signal))
        : undefined,
    place: {
      kind: 'transcript',
      momentId: written.momentId,
      ...(segmentId && { segmentId }),
      /** What the words are written over. */
      get revision() {
        return basis();
      },
    },
  };
}

/** Saves all lines of a transcript together. Those that it has added have ids in the `newest` transcript only. */
export function createLinesSaver(written: WrittenTranscript) {
  const { textOf, editsFor } = transcriptLines(written.transcript);
  const { inTurn, newest, ...saver } = createTranscriptSaver(written, {
    textOf: ({ segments }) => textOf(segments),
    changeFor: editsFor,
  });
  const refused: string[] = [];
  const merge = mergeTranscriptLines((words) => refused.push(words));
  const save = saveBesideOthers(saver, merge);
  return {
    newest,
    /** What was written in lines that somebody else has changed, too: theirs are kept. */
    refused,
    textOf,
    editsFor: (text: string) => editsFor(written.transcript, text),
    save: (text: string) => inTurn(() => save(text)),
  };
}
