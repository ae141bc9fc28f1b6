import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { outcomeOf, type SaveOutcome } from '#ui/saving/autosave.ts';
import { unsavedReasons } from '#ui/saving/unsavedReasons.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { useMomentProcessingNotice } from '../../processing/useMomentProcessingNotice.ts';
import { useRegenerateQuestion } from '../../processing/useRegenerateQuestion.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { batchEvents } from './batchEvents.ts';
import type { TranscriptDraftRow } from './diffTranscriptRows.ts';
import {
  editsAfterLostAnswer,
  editsOf,
  filledRows,
  isBlank,
  isRewritten,
  lineActions,
  newWords,
  rowsOf,
} from './draftRows.ts';
import { hasNoConflict } from './hasNoConflict.ts';
import { isTranscriptConflict, transcriptTurn } from './transcriptSaver.ts';

interface TranscriptBatchOptions {
  momentId: number;
  summaryRunId?: string;
  transcript: EditableTranscript;
  onSaved: () => void;
  /** There is a summary of what was saved here. */
  onRegenerated: () => void;
  onDone: () => void;
}

/** All lines of a transcript while they are edited, until they are saved together. */
export function useTranscriptBatch({
  momentId,
  summaryRunId,
  transcript,
  onSaved,
  onRegenerated,
  onDone,
}: TranscriptBatchOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const notify = useMomentProcessingNotice();
  const question = useRegenerateQuestion(momentId);
  const { updateMomentTranscript, regenerateMomentSummary, refreshMoment } =
    useMomentStore.getState();
  const keepWords = useUnsavedTextToast();
  const [runId] = useState(transcript.run_id || summaryRunId || '');
  const [events] = useState(() => batchEvents(runId));
  const [base, setBase] = useState(transcript);
  const [rows, setRows] = useState(() => rowsOf(transcript));
  const [lines] = useState(() => lineActions(setRows));
  const [hasEmptyLine, setHasEmptyLine] = useState(false);
  const [savedAt, setSavedAt] = useState<number>();
  const [busy, run] = useOneAtATime();
  const answered = useRef(false);
  /** What was sent since the last answer: it may have been saved all the same. */
  const unanswered = useRef<TranscriptDraftRow[][]>([]);
  /** Others have changed the same lines: these can never be saved. */
  const isRefused = useRef(false);
  const filled = filledRows(base, rows);
  const edits = () => editsOf(base, filled);
  const isChanged = isRewritten(base, rows);
  const { onDevice, hasLeft, isSettled, settle } = useUnsubmitted({
    place: { kind: 'transcript', momentId },
    isChanged: isRewritten(base, filled),
    save: send,
    readValue: () => JSON.stringify(filled),
    readWords: () => newWords(base, rows),
  });

  function take(saved: EditableTranscript, changes: number): void {
    unanswered.current = [];
    isRefused.current = false;
    setBase(saved);
    setRows(rowsOf(saved));
    setSavedAt(Date.now());
    onSaved();
    events.ended('submitted', changes);
  }

  /** Gives what was saved after all: only the answer was lost, or others have changed other lines. */
  async function checkConflict(
    sent: TranscriptEditInput[],
  ): Promise<EditableTranscript | undefined> {
    const current = await transcriptsApi.getMomentTranscript(momentId).catch(() => undefined);
    // What was sent before may have been saved, and would be added twice.
    const isFirst = unanswered.current.length === 1;
    const isElsewhere = current && isFirst && hasNoConflict(sent, base, current);
    const rest =
      current &&
      (editsAfterLostAnswer(current, unanswered.current, filled) ??
        (isElsewhere ? sent : undefined));
    if (rest) return updateMomentTranscript(momentId, rest, current.revision);
    events.refused(base.revision, current?.revision ?? 0, sent);
    isRefused.current = true;
    return undefined;
  }

  async function send(): Promise<SaveOutcome> {
    const sent = edits();
    unanswered.current.push(filled);
    try {
      const write = () => updateMomentTranscript(momentId, sent, base.revision);
      take(await withDocumentLock(transcriptTurn(momentId), write), sent.length);
      return 'saved';
    } catch (failure) {
      const isConflict = isTranscriptConflict(failure);
      const saved = isConflict ? await checkConflict(sent).catch(() => undefined) : undefined;
      if (saved) {
        take(saved, sent.length);
        return 'saved';
      }
      const outcome = isConflict ? 'conflict' : outcomeOf(failure);
      const reason = unsavedReasons[outcome] ?? 'common.saveFailed';
      if (!hasLeft()) show(t(isConflict ? 'detail.transcriptConflict' : reason), 'error');
      return outcome;
    }
  }

  function decide(decision: 'now' | 'later' | 'not_selected'): void {
    if (answered.current || savedAt === undefined) return;
    answered.current = true;
    events.decided(decision, savedAt);
  }
  function end(): void {
    settle(true);
    onDevice.remove();
    onDone();
  }
  /** Closes the editor without saving, and offers the words to their writer. */
  function close(words: string): void {
    if (words) {
      onDevice.keepNow();
      settle(true);
      onDone();
      keepWords(words, onDevice.remove);
    } else end();
    if (isRefused.current) refreshMoment(momentId).catch(() => {});
  }
  const leave = useEffectEvent(() => {
    decide('not_selected');
    const isSaving = isChanged && !isSettled();
    if (!isSaving && savedAt === undefined) events.ended('abandoned', edits().length);
  });
  useEffect(() => () => leave(), []);

  return {
    rows,
    lines,
    runId,
    revision: base.revision,
    busy,
    hasEmptyLine: hasEmptyLine && rows.some(isBlank),
    isSaved: savedAt !== undefined,
    isChanged,
    async save(): Promise<void> {
      const isEmpty = rows.some(isBlank);
      setHasEmptyLine(isEmpty);
      if (!isEmpty) await run(send);
    },
    /** Whoever could not save has not thrown the words away, and finds the lines as they are now. */
    cancel: () => close(isRefused.current ? newWords(base, rows) : ''),
    /** Nor has whoever goes back. */
    goBack: () => close(newWords(base, rows)),
    regenerateQuestion: question.dialog,
    regenerate: () =>
      run(async () => {
        if (!(await question.finishEditing())) return;
        if (question.isEdited() && !(await question.isWanted())) return;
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
