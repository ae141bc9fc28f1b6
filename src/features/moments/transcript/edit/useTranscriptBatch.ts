import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { inDocumentTurn } from '#features/summary/documents/documentTurns.ts';
import { randomUuid } from '#base/random.ts';
import { useTranslation } from '#texts/texts.ts';
import { beginEditSession } from '#transport/telemetry/behaviorAnalytics.ts';
import {
  sendEditorSessionEvent,
  sendRegenerateDecisionEvent,
  sendTranscriptRevisionConflictEvent,
} from '#transport/telemetry/editorEvents.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { useMomentProcessingNotice } from '../../processing/useMomentProcessingNotice.ts';
import { transcriptsApi } from '../../transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '../../transcripts/editableTranscript.ts';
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

const withTrimmedText = (edit: TranscriptEditInput): TranscriptEditInput =>
  edit.kind === 'delete' ? edit : { ...edit, text: edit.text.trim() };

const saysTheSame = ({ segments }: EditableTranscript, rows: readonly TranscriptDraftRow[]) =>
  segments.length === rows.length &&
  segments.every(({ text }, place) => text.trim() === rows[place]!.text.trim());

interface TranscriptBatchOptions {
  momentId: number;
  summaryRunId?: string;
  transcript: EditableTranscript;
  onDone: () => void;
}

/** All lines of a transcript while they are edited, until they are saved together. */
export function useTranscriptBatch({
  momentId,
  summaryRunId,
  transcript,
  onDone,
}: TranscriptBatchOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const notify = useMomentProcessingNotice();
  const { updateMomentTranscript, regenerateMomentSummary } = useMomentStore.getState();
  const [session] = useState(beginEditSession);
  const [runId] = useState(transcript.run_id || summaryRunId || '');
  const [base, setBase] = useState(transcript);
  const [rows, setRows] = useState(() => rowsOf(transcript));
  const [hasEmptyLine, setHasEmptyLine] = useState(false);
  const [savedAt, setSavedAt] = useState<number>();
  const [busy, run] = useOneAtATime();
  const answered = useRef(false);
  /** What was sent since the last answer: it may have been saved all the same. */
  const unanswered = useRef<TranscriptDraftRow[][]>([]);
  const edits = () => diffTranscriptRows(base.segments, rows);

  /** Nobody waits for what the service learns about the editing. */
  function tellSession(outcome: 'submitted' | 'abandoned', changes: number): void {
    if (!runId) return;
    sendEditorSessionEvent(session.id, runId, session.startedAt, outcome, changes, 0).catch(
      () => {},
    );
  }
  function take(saved: EditableTranscript, changes: number): void {
    unanswered.current = [];
    setBase(saved);
    setRows(rowsOf(saved));
    setSavedAt(Date.now());
    tellSession('submitted', changes);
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
    if (runId) {
      const observed = current?.revision ?? 0;
      const { id, startedAt } = session;
      sendTranscriptRevisionConflictEvent(
        id,
        startedAt,
        runId,
        base.revision,
        observed,
        sent,
      ).catch(() => {});
    }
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
      else show(t(isConflict ? 'detail.transcriptConflict' : 'common.saveFailed'), 'error');
    }
  }

  function decide(decision: 'now' | 'later' | 'not_selected'): void {
    if (answered.current || savedAt === undefined) return;
    answered.current = true;
    if (!runId) return;
    sendRegenerateDecisionEvent(session.id, runId, decision, Date.now() - savedAt).catch(() => {});
  }
  const leave = useEffectEvent(() => {
    if (savedAt !== undefined) decide('not_selected');
    else tellSession('abandoned', edits().length);
  });
  useEffect(() => () => leave(), []);

  return {
    rows,
    runId,
    revision: base.revision,
    busy,
    hasEmptyLine,
    isSaved: savedAt !== undefined,
    isChanged:
      rows.length !== base.segments.length ||
      rows.some(
        ({ segment_id, text }, place) => !segment_id || text !== base.segments[place]!.text,
      ),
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
      const isEmpty = rows.some(({ text }) => text.trim() === '');
      setHasEmptyLine(isEmpty);
      if (!isEmpty) await run(send);
    },
    regenerate: () =>
      run(async () => {
        decide('now');
        try {
          await regenerateMomentSummary(momentId, base.revision);
          onDone();
        } catch (failure) {
          notify(failure, t('common.generateFailed'));
        }
      }),
    postpone() {
      decide('later');
      onDone();
    },
  };
}
