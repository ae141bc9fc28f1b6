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

/*
 * Other people may be editing the same transcript, so saving a text or lines takes these steps:
 * 1. Wait until other editors on this page have saved their changes to the transcript.
 * 2. If the page knows a newer version, merge its changes. For a text, the editor does this and saves again.
 * 3. Send the edits, with the revision on which they are based.
 * 4. If the service refuses them because it has a newer version, load that version and return to step 2.
 */

/** Returns the name of the lock that an editor of the transcript holds while it saves. */
export const transcriptDocumentId = (momentId: number): string => `transcript:${momentId}`;

const inTurn = <Result>(momentId: number, save: () => Promise<Result>): Promise<Result> =>
  withDocumentLock(transcriptDocumentId(momentId), save);

interface OpenedTranscript {
  momentId: number;
  /** The transcript at the time when the editor was opened. */
  transcript: EditableTranscript;
}

/** Returns the functions that both savers below need. `edited` says how a transcript contains the edited value. */
function createTranscriptSaver<Value>(
  { momentId, transcript }: OpenedTranscript,
  edited: {
    valueOf: (version: EditableTranscript) => Value | undefined;
    changeFor: (version: EditableTranscript, value: Value) => TranscriptEditInput[];
  },
) {
  const { updateMomentTranscript, refreshTranscript } = useMomentStore.getState();
  // Load the code for requests now, because a closing page has no time to load it.
  void preloadApi(transcriptsApi);
  /** The newest known version. The next edits may still be based on an older one. */
  let newest = transcript;
  const saver = createSharedSaver<EditableTranscript, Value, TranscriptEditInput[]>({
    ...edited,
    opened: transcript,
    revisionOf: ({ revision }) => revision,
    async send(edits, { revision }, key) {
      newest = await updateMomentTranscript(momentId, edits, revision, key);
      return newest;
    },
    isOutdated: (failure) => errorCode(failure) === 'MOMENT_TRANSCRIPT_CONFLICT',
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
  return { ...saver, newest: () => newest };
}

/** Returns the text of a segment, or of all segments if none is given. Undefined if the text has been deleted. */
function textOf(
  { segments, user_edited }: EditableTranscript,
  segmentId?: string,
): string | undefined {
  const isWhole = segmentId === undefined;
  const edited = isWhole ? segments : segments.filter(({ segment_id }) => segment_id === segmentId);
  if (edited.length === 0) return undefined;
  const text = edited.map((segment) => segment.text.replaceAll(/\r\n?/g, '\n')).join('\n\n');
  // The editor shows an unedited note as it was written, maybe with more empty lines than between the segments. Add
  // a line feed, so that an edit that only deletes such a line counts as a change.
  return isWhole && !user_edited ? `${text}\n` : text;
}

/** Saves a text while the user is typing. If no segment is given, the whole transcript is edited as one text. */
export function createTextSaver({
  segmentId,
  ...opened
}: OpenedTranscript & { segmentId?: string }) {
  const { momentId } = opened;
  const { save, readChanges, basis } = createTranscriptSaver(opened, {
    valueOf: (version) => textOf(version, segmentId),
    changeFor: (version, text: string) => transcriptEdits(version, text, segmentId),
  });
  return {
    save: (text: string) => inTurn(momentId, () => save(text)),
    // Loads the changes of other people during editing. Undefined for the transcript of a recording, which is too long
    // for that.
    readChanges:
      segmentId === undefined
        ? (signal: AbortSignal) => inTurn(momentId, () => readChanges(signal))
        : undefined,
    place: {
      kind: 'transcript',
      momentId,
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
export function createLinesSaver(opened: OpenedTranscript) {
  const { momentId, transcript } = opened;
  const { linesOf, editsFor } = transcriptLines(transcript);
  const saver = createTranscriptSaver(opened, {
    valueOf: ({ segments }) => linesOf(segments),
    changeFor: editsFor,
  });
  // Never empty this list before a save. After a failed request, the next save doesn't merge the same changes again, so
  // the refused text would be lost.
  const refused: string[] = [];
  const merge = mergeTranscriptLines((text) => refused.push(text));
  const save = saveBesideOthers(saver, merge);
  return {
    /** The transcript without the user's changes. */
    transcript,
    linesOf,
    editsFor: (lines: Line[]) => editsFor(transcript, lines),
    async save(lines: Line[]): Promise<SavedLines> {
      const outcome = await inTurn(momentId, () => save(lines)).catch(outcomeOf);
      return { outcome, transcript: saver.newest(), refused };
    },
  };
}
