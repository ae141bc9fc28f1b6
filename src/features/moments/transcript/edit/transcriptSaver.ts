import { outcomeOf, type SaveOutcome } from '#ui/saving/saveOutcome.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { createSharedSaver } from '#ui/saving/sharedSaver.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useMomentStore } from '../../momentStore.ts';
import { openDetail } from '../../store/state.ts';
import type { MomentTextPlace } from '#models/moments/momentTextPlace.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { transcriptEdits } from './sourceTextEdits.ts';
import { type Line, mergeTranscriptLines, transcriptLines } from './transcriptLines.ts';

/** Returns the name of the lock that an editor of the transcript holds while it saves. */
export const transcriptDocumentId = (momentId: number): string => `transcript:${momentId}`;

const isConflict = (failure: unknown): boolean =>
  errorCode(failure) === 'MOMENT_TRANSCRIPT_CONFLICT';

interface WrittenTranscript {
  momentId: number;
  /** The transcript at the time when the editor was opened. */
  transcript: EditableTranscript;
}

interface WrittenText extends WrittenTranscript {
  /** Id of the edited segment. If undefined, the whole transcript is edited as one text. */
  segmentId?: string;
}

/** Saves a text or lines to a transcript that other people may be editing at the same time. */
function createTranscriptSaver<Value>(
  { momentId, transcript }: WrittenTranscript,
  edited: {
    valueOf: (version: EditableTranscript) => Value | undefined;
    changeFor: (version: EditableTranscript, value: Value) => TranscriptEditInput[];
  },
) {
  const { updateMomentTranscript, refreshTranscript } = useMomentStore.getState();
  // Load the code for requests now, because a closing page has no time to load it.
  void preloadApi(transcriptsApi);
  let newest = transcript;
  const saver = createSharedSaver<EditableTranscript, Value, TranscriptEditInput[]>({
    ...edited,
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
    latest() {
      // Don't use `transcript_beginning`, because all lines after it would count as deleted.
      const shown = openDetail(useMomentStore.getState(), momentId)?.editable_transcript;
      if (shown && shown.revision > newest.revision) newest = shown;
      return newest;
    },
  });
  return {
    ...saver,
    newest: () => newest,
    inTurn: <Result>(work: () => Promise<Result>) =>
      withDocumentLock(transcriptDocumentId(momentId), work),
  };
}

/** Saves a text while the user is typing, and loads the changes of other people. */
export function createTextSaver({ segmentId, ...written }: WrittenText) {
  const { save, readChanges, basis, inTurn } = createTranscriptSaver(written, {
    valueOf({ segments, user_edited }): string | undefined {
      const lines = segments.filter(({ segment_id }) => (segmentId ?? segment_id) === segment_id);
      const texts = lines.map(({ text }) => text.replaceAll(/\r\n?/g, '\n'));
      if (texts.length === 0) return undefined;
      // The editor shows an unedited note as it was written, maybe with more empty lines than between the segments. Add
      // a line feed, so that an edit that only deletes such a line counts as a change.
      const isUneditedNote = segmentId === undefined && !user_edited;
      return texts.join('\n\n') + (isUneditedNote ? '\n' : '');
    },
    changeFor: (version, text) => transcriptEdits(version, text, segmentId),
  });
  return {
    save: (text: string) => inTurn(() => save(text)),
    // Loads the changes of other people during editing. Undefined for the transcript of a recording, which is too long
    // for that.
    readChanges:
      segmentId === undefined
        ? (signal: AbortSignal) => inTurn(() => readChanges(signal))
        : undefined,
    place: {
      kind: 'transcript',
      momentId: written.momentId,
      ...(segmentId && { segmentId }),
      /** The revision on which the user's text is based. */
      get revision() {
        return basis();
      },
    } satisfies MomentTextPlace,
  };
}

export interface SavedLines {
  outcome: SaveOutcome;
  /** The newest known transcript. After a save, it contains the ids of new lines. */
  transcript: EditableTranscript;
  /** The user's text of lines that were not saved, because another person has changed them, too. */
  refused: readonly string[];
}

/** Saves all lines of a transcript together. */
export function createLinesSaver(written: WrittenTranscript) {
  const { transcript } = written;
  const { linesOf, editsFor } = transcriptLines(transcript);
  const { inTurn, newest, ...saver } = createTranscriptSaver(written, {
    valueOf: ({ segments }) => linesOf(segments),
    changeFor: editsFor,
  });
  const refused: string[] = [];
  const merge = mergeTranscriptLines((words) => refused.push(words));
  const save = saveBesideOthers(saver, merge);
  return {
    /** The transcript without the user's changes. */
    transcript,
    linesOf,
    editsFor: (lines: Line[]) => editsFor(transcript, lines),
    async save(lines: Line[]): Promise<SavedLines> {
      const outcome = await inTurn(() => save(lines)).catch(outcomeOf);
      return { outcome, transcript: newest(), refused };
    },
  };
}
