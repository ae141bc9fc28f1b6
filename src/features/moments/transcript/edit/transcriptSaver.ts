import { randomUuid } from '#base/random.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { AutosaveOptions, SaveOutcome, StoredValue } from '#ui/saving/autosave.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useMomentStore } from '../../momentStore.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { type AutosaveController, useAutosave } from '#ui/saving/useAutosave.ts';
import { sourceTextEdits } from './sourceTextEdits.ts';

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

interface Sending {
  text: string;
  edits: TranscriptEditInput[];
  key: string;
}

/** Saves a text into a transcript, each time on top of what was there before. */
function createTranscriptSaver({ momentId, transcript, segmentId }: WrittenTranscript) {
  const { updateMomentTranscript, refreshTranscript } = useMomentStore.getState();
  // A page that is closed has no time left to load how to save.
  void preloadApi(transcriptsApi);
  let known = transcript;
  /** What nobody has answered. One of it may be saved all the same: it all went out from the same version. */
  let unanswered: Sending[] = [];

  function editsOf(text: string): TranscriptEditInput[] {
    if (segmentId === undefined) return sourceTextEdits(known.segments, text);
    return [{ kind: 'upsert', segment_id: segmentId, text }];
  }
  /** Nothing where somebody has deleted it. */
  function textOf({ segments }: EditableTranscript): string | undefined {
    const written = segments.filter(({ segment_id }) => (segmentId ?? segment_id) === segment_id);
    const text = written.map((segment) => segment.text.replaceAll(/\r\n?/g, '\n')).join('\n\n');
    return written.length > 0 ? text : undefined;
  }

  /** Tells whether it is saved, or others were faster. */
  async function send({ edits, key }: Sending): Promise<boolean> {
    try {
      known = await updateMomentTranscript(momentId, edits, known.revision, key);
      unanswered = [];
      return true;
    } catch (failure) {
      if (isTranscriptConflict(failure)) return false;
      throw failure;
    }
  }

  async function save(text: string): Promise<SaveOutcome | StoredValue> {
    const sending = { text, edits: editsOf(text), key: randomUuid() };
    const earlier = unanswered;
    unanswered = [...earlier, sending];
    if (await send(sending)) return 'saved';
    for (const each of earlier) if (await send(each)) return { stored: each.text, isOwn: true };
    unanswered = [];
    try {
      return (await readOthers()) ?? 'conflict';
    } catch {
      return 'error';
    }
  }

  async function readOthers(): Promise<StoredValue | undefined> {
    const newest = await refreshTranscript(momentId);
    const stored = newest ? textOf(newest) : undefined;
    if (!newest || stored === undefined) return undefined;
    known = newest;
    return { stored, isOwn: false };
  }

  const inTurn = <Result>(work: () => Promise<Result>) =>
    withDocumentLock(transcriptTurn(momentId), work);
  return { save: (text: string) => inTurn(() => save(text)), readOthers: () => inTurn(readOthers) };
}

/** Saves what an editor holds into a transcript while its user writes, and brings in what others write. */
export const useTranscriptAutosave = (
  written: WrittenTranscript,
  editor: Pick<AutosaveOptions, 'readValue' | 'showValue'>,
): AutosaveController =>
  useAutosave({
    ...editor,
    createSaver: () => createTranscriptSaver(written),
    place: {
      kind: 'transcript',
      momentId: written.momentId,
      ...(written.segmentId && { segmentId: written.segmentId }),
    },
  });
