import type { MomentTextPlace } from '#models/moments/momentTextPlace.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { mergeParagraphs } from '#ui/saving/mergeParagraphs.ts';
import { outcomeOf, type SaveOutcome } from '#ui/saving/saveOutcome.ts';
import { createSharedSaver } from '#ui/saving/sharedSaver.ts';
import { useMomentStore } from '../../momentStore.ts';
import { openDetail } from '../../store/state.ts';
import { transcriptEdits } from './sourceTextEdits.ts';
import { type Line, mergeTranscriptLines, transcriptLines } from './transcriptLines.ts';

/*
 * Other people may be editing the same transcript, so saving a text or lines takes these steps:
 * 1. Wait until other editors on this page have saved their changes to the transcript.
 * 2. Merge the user's changes into the newest version that the page knows.
 * 3. Send the edits, with the revision on which they are based.
 * 4. If the service refuses them because it has a newer version, load that version and return to step 2.
 */

/** Returns the name of the lock that an editor of the transcript holds while it saves. */
export const transcriptDocumentId = (momentId: number): string => `transcript:${momentId}`;

interface OpenedTranscript {
  momentId: number;
  /** The transcript at the time when the editor was opened. */
  transcript: EditableTranscript;
}

/** The edited part of a transcript. `merge` is explained in `createSharedSaver`. */
interface EditedPart<Value> {
  valueOf: (version: EditableTranscript) => Value | undefined;
  merge?: (before: Value, mine: Value, theirs: Value) => Value | undefined;
  editsFor: (version: EditableTranscript, value: Value) => TranscriptEditInput[];
  /** Called after a save with the transcript before and after it. */
  onSaved?: (value: Value, before: EditableTranscript, after: EditableTranscript) => void;
}

/** Returns the functions that both savers below need. */
function createTranscriptSaver<Value>(
  { momentId, transcript }: OpenedTranscript,
  { editsFor, onSaved, ...part }: EditedPart<Value>,
) {
  const { updateMomentTranscript, refreshTranscript } = useMomentStore.getState();
  // Load the code for requests now, because a closing page has no time to load it.
  void preloadApi(transcriptsApi);
  /** The newest known version. The next edits may still be based on an older one. */
  let newest = transcript;
  const saver = createSharedSaver<EditableTranscript, Value>({
    ...part,
    opened: transcript,
    revisionOf: ({ revision }) => revision,
    async send(value, version, key) {
      const edits = editsFor(version, value);
      newest = await updateMomentTranscript(momentId, edits, version.revision, key);
      onSaved?.(value, version, newest);
      return newest;
    },
    isOutdated: (failure) => errorCode(failure) === 'MOMENT_TRANSCRIPT_CONFLICT',
    async readNewest() {
      const read = await refreshTranscript(momentId);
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
    save: (value: Value) =>
      withDocumentLock(transcriptDocumentId(momentId), () => saver.save(value)),
    newest: () => newest,
  };
}

/** Returns the text of a transcript, or of one segment. Undefined if the text has been deleted. */
function textOf({ segments }: EditableTranscript, segmentId?: string): string | undefined {
  const edited = segmentId
    ? segments.filter(({ segment_id }) => segment_id === segmentId)
    : segments;
  if (edited.length === 0) return undefined;
  return edited.map(({ text }) => text.replaceAll(/\r\n?/g, '\n')).join('\n\n');
}

function createTextSaver(opened: OpenedTranscript, part: EditedPart<string>, segmentId?: string) {
  const { save, isReplaced, basis } = createTranscriptSaver(opened, part);
  return {
    save,
    isReplaced,
    place: {
      kind: 'transcript',
      momentId: opened.momentId,
      ...(segmentId && { segmentId }),
      /** The revision on which the user's text is based. */
      get revision() {
        return basis();
      },
    } satisfies MomentTextPlace,
  };
}

/** Returns an object that saves the text of a segment. A change by another person is a conflict. */
export const createSegmentSaver = (opened: OpenedTranscript, segmentId: string) =>
  createTextSaver(
    opened,
    {
      valueOf: (version) => textOf(version, segmentId),
      editsFor: (version, text) => transcriptEdits(version, text, segmentId),
    },
    segmentId,
  );

/** Returns an object that saves a note. `markdown` is the text that was opened in the editor. */
export const createNoteSaver = (opened: OpenedTranscript, markdown: string) =>
  createTextSaver(opened, {
    // The editor shows an unedited note as it was written, and not as its segments contain it.
    valueOf: (version) =>
      version.revision === opened.transcript.revision ? markdown : textOf(version),
    merge: mergeParagraphs,
    editsFor: transcriptEdits,
  });

export interface SavedLines {
  outcome: SaveOutcome;
  /** The newest known transcript. After a save, it contains the ids of new lines. */
  transcript: EditableTranscript;
  /** The user's text of lines that were not saved, because another person has changed them, too. */
  refused: readonly string[];
}

/** Saves all lines of a transcript together. */
export function createLinesSaver(opened: OpenedTranscript) {
  const { transcript } = opened;
  const { linesOf, storedLines, editsFor, noteAdded } = transcriptLines(transcript);
  // Never empty this map before a save. After a lost response, the next save doesn't merge the same changes again, so
  // their refused texts would be missing here.
  const refused = new Map<string, string>();
  const saver = createTranscriptSaver<Line[]>(opened, {
    valueOf: storedLines,
    merge: (...versions) =>
      mergeTranscriptLines(versions, ({ key, text }) => refused.set(key, text)),
    editsFor,
    onSaved: noteAdded,
  });
  return {
    /** The transcript without the user's changes. */
    transcript,
    linesOf,
    editsFor: (lines: Line[]) => editsFor(transcript, lines),
    async save(lines: Line[]): Promise<SavedLines> {
      const outcome = await saver.save(lines).catch(outcomeOf);
      return { outcome, transcript: saver.newest(), refused: [...refused.values()] };
    },
  };
}
