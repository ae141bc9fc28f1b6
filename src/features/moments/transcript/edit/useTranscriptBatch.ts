import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { inDocumentTurn } from '#ui/saving/documentTurns.ts';
import { useKeptWords } from '#ui/saving/useKeptWords.ts';
import { wordsOnDevice } from '#ui/saving/wordsOnDevice.ts';
import { randomUuid } from '#base/random.ts';
import { useTranslation } from '#texts/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useUnsavedQuestion } from '#ui/page/useUnsavedQuestion.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { useMomentProcessingNotice } from '../../processing/useMomentProcessingNotice.ts';
import { transcriptsApi } from '#records/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#records/transcripts/editableTranscript.ts';
import { batchEvents } from './batchEvents.ts';
import { diffTranscriptRows, type TranscriptDraftRow } from './diffTranscriptRows.ts';
import { isTranscriptConflict, transcriptTurn } from './transcriptSaver.ts';

const rowsOf = ({ segments }: EditableTranscript): TranscriptDraftRow[] =>
  segments.map(({ segment_id, text, speaker_display_name, speaker_subject }) => ({
    key: segment_id,
    segment_id,
    text,
    speaker_display_name,
    speaker_subject,
  }));

const isBlank = ({ text }: TranscriptDraftRow): boolean => text.trim() === '';

const withTrimmedText = (edit: TranscriptEditInput): TranscriptEditInput =>
  edit.kind === 'delete' ? edit : { ...edit, text: edit.text.trim() };

const saysTheSame = ({ segments }: EditableTranscript, rows: readonly TranscriptDraftRow[]) =>
  segments.length === rows.length &&
  segments.every(({ text }, place) => text.trim() === rows[place]!.text.trim());

/** What was written, for a reader. */
function newWords({ segments }: EditableTranscript, rows: readonly TranscriptDraftRow[]): string {
  const known = new Set(segments.map(({ text }) => text));
  const written = rows.filter((row) => !isBlank(row) && !known.has(row.text));
  return written.map(({ text }) => text).join('\n\n');
}

interface TranscriptBatchOptions {
  momentId: number;
  summaryRunId?: string;
  transcript: EditableTranscript;
  /** There is a summary of what was saved here. */
  onRegenerated: () => void;
  onDone: () => void;
}

/** All lines of a transcript while they are edited, until they are saved together. */
export function useTranscriptBatch({
  momentId,
  summaryRunId,
  transcript,
  onRegenerated,
  onDone,
}: TranscriptBatchOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const keepWords = useKeptWords();
  const notify = useMomentProcessingNotice();
  const { updateMomentTranscript, regenerateMomentSummary } = useMomentStore.getState();
  const [runId] = useState(transcript.run_id || summaryRunId || '');
  const [events] = useState(() => batchEvents(runId));
  const [onDevice] = useState(() => wordsOnDevice({ kind: 'transcript', momentId }));
  const [base, setBase] = useState(transcript);
  const [rows, setRows] = useState(() => rowsOf(transcript));
  const [hasEmptyLine, setHasEmptyLine] = useState(false);
  const [savedAt, setSavedAt] = useState<number>();
  const [busy, run] = useOneAtATime();
  const answered = useRef(false);
  const hasEnded = useRef(false);
  /** The user went to another page, where nobody can try again. */
  const hasLeft = useRef(false);
  /** What was sent since the last answer: it may have been saved all the same. */
  const unanswered = useRef<TranscriptDraftRow[][]>([]);
  const edits = () => diffTranscriptRows(base.segments, rows);
  const isChanged =
    rows.length !== base.segments.length ||
    rows.some(({ segment_id, text }, place) => !segment_id || text !== base.segments[place]!.text);
  useUnsavedQuestion(isChanged);
  const readWords = () => newWords(base, rows);
  useEffect(() => {
    if (isChanged && !hasEnded.current) onDevice.note(readWords);
  });

  function take(saved: EditableTranscript, changes: number): void {
    unanswered.current = [];
    onDevice.remove();
    setBase(saved);
    setRows(rowsOf(saved));
    setSavedAt(Date.now());
    events.ended('submitted', changes);
  }

  /** Gives what was saved after all, when only the answer was lost. */
  async function checkConflict(
    sent: TranscriptEditInput[],
  ): Promise<EditableTranscript | undefined> {
    const current = await transcriptsApi.getMomentTranscript(momentId).catch(() => undefined);
    const saved = current && unanswered.current.find((each) => saysTheSame(current, each));
    if (saved) {
      const ids = new Map(
        saved.map(({ key }, place) => [key, current.segments[place]!.segment_id]),
      );
      const written = rows.map((row) => ({ ...row, segment_id: ids.get(row.key) }));
      const rest = diffTranscriptRows(current.segments, written).map(withTrimmedText);
      const [{ segment_id, text }] = current.segments as [EditableTranscript['segments'][number]];
      // Sent once more, it also reaches whoever shows the transcript.
      const again = rest.length > 0 ? rest : [{ kind: 'upsert' as const, segment_id, text }];
      return updateMomentTranscript(momentId, again, current.revision);
    }
    events.refused(base.revision, current?.revision ?? 0, sent);
    return undefined;
  }

  async function send(): Promise<void> {
    const sent = edits().map(withTrimmedText);
    unanswered.current.push(rows);
    try {
      const write = () => updateMomentTranscript(momentId, sent, base.revision);
      take(await inDocumentTurn(transcriptTurn(momentId), write), sent.length);
    } catch (failure) {
      const isConflict = isTranscriptConflict(failure);
      const saved = isConflict ? await checkConflict(sent).catch(() => undefined) : undefined;
      if (saved) take(saved, sent.length);
      else if (hasLeft.current) keepWords(readWords(), onDevice.remove);
      else show(t(isConflict ? 'detail.transcriptConflict' : 'common.saveFailed'), 'error');
    }
  }

  function decide(decision: 'now' | 'later' | 'not_selected'): void {
    if (answered.current || savedAt === undefined) return;
    answered.current = true;
    events.decided(decision, savedAt);
  }
  function end(): void {
    hasEnded.current = true;
    onDevice.remove();
    onDone();
  }
  const leave = useEffectEvent(() => {
    decide('not_selected');
    // Whoever goes to another page has not cancelled.
    hasLeft.current = isChanged && !hasEnded.current;
    if (hasLeft.current && rows.some(isBlank)) keepWords(readWords(), onDevice.remove);
    else if (hasLeft.current) void run(send);
    else if (savedAt === undefined) events.ended('abandoned', edits().length);
  });
  useEffect(() => () => leave(), []);

  return {
    rows,
    runId,
    revision: base.revision,
    busy,
    hasEmptyLine: hasEmptyLine && rows.some(isBlank),
    isSaved: savedAt !== undefined,
    isChanged,
    write: (key: string, text: string) =>
      setRows((before) => before.map((row) => (row.key === key ? { ...row, text } : row))),
    insertBelow: (key: string) =>
      setRows((before) => {
        const place = before.findIndex((row) => row.key === key) + 1;
        return before.toSpliced(place, 0, { key: `new-${randomUuid()}`, text: '' });
      }),
    remove: (key: string) =>
      setRows((before) => (before.length > 1 ? before.filter((row) => row.key !== key) : before)),
    async save(): Promise<void> {
      const isEmpty = rows.some(isBlank);
      setHasEmptyLine(isEmpty);
      if (!isEmpty) await run(send);
    },
    cancel: end,
    regenerate: () =>
      run(async () => {
        decide('now');
        try {
          if (await regenerateMomentSummary(momentId, base.revision)) onRegenerated();
          end();
        } catch (failure) {
          notify(failure, t('common.generateFailed'));
        }
      }),
    postpone() {
      decide('later');
      end();
    },
  };
}
