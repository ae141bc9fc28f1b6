import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { singleFlight } from '#base/singleFlight.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { outcomeOf, type SaveOutcome } from '#ui/saving/autosave.ts';
import { holdDocument } from '#ui/saving/documentTurns.ts';
import { unsavedReasons } from '#ui/saving/unsavedReasons.ts';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { batchEvents } from './batchEvents.ts';
import { filledRows, isBlank, isRewritten, lineActions, newWords, rowsOf } from './draftRows.ts';
import { createLinesSaver, transcriptDocumentId } from './transcriptSaver.ts';

interface TranscriptBatchOptions {
  momentId: number;
  summaryRunId?: string;
  transcript: EditableTranscript;
  /** Maximum number of lines, or 0 if there is no limit. */
  mostLines: number;
  onSaved: () => void;
  onDone: () => void;
}

/** Returns the state of the editor for all lines, which are saved together. */
export function useTranscriptBatch({
  momentId,
  summaryRunId,
  transcript,
  mostLines,
  onSaved,
  onDone,
}: TranscriptBatchOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const isMounted = useIsMounted();
  const { refreshMoment } = useMomentStore.getState();
  const [runId] = useState(transcript.run_id || summaryRunId || '');
  const [events] = useState(() => batchEvents(runId));
  const [base, setBase] = useState(transcript);
  const [saver, setSaver] = useState(() => createLinesSaver({ momentId, transcript }));
  const [rows, setRows] = useState(() => rowsOf(transcript));
  const [lines] = useState(() => lineActions(setRows));
  const [hasEmptyLine, setHasEmptyLine] = useState(false);
  const [savedAt, setSavedAt] = useState<number>();
  const [busy, setBusy] = useState(false);
  const [once] = useState(() =>
    singleFlight(async (work: () => Promise<SaveOutcome>) => {
      setBusy(true);
      return work().finally(() => setBusy(false));
    }),
  );
  const answered = useRef(false);
  const filled = filledRows(base, rows);
  const isChanged = isRewritten(base, rows);
  const { offer, follow, giveUp, isSettled } = useUnsubmitted({
    place: { kind: 'transcript', momentId },
    isChanged: isRewritten(base, filled),
    save: send,
    readValue: () => saver.textOf(filled),
    readWords: () => newWords(base, rows),
  });

  function reasonOf(outcome: SaveOutcome): string {
    if (outcome === 'conflict') return t('detail.transcriptConflict');
    return t(unsavedReasons[outcome] ?? 'common.saveFailed');
  }

  async function send(lines: string): Promise<SaveOutcome> {
    const changes = saver.editsFor(lines);
    const outcome = await saver.save(lines).catch(outcomeOf);
    const saved = saver.newest();
    const isRefused = outcome === 'conflict';
    if (isRefused || saver.refused.length > 0)
      events.refused(base.revision, saved.revision, changes);
    if (outcome === 'saved') {
      // If another person has changed the same lines, offer the user's text for copying.
      offer(saver.refused.filter(Boolean).join('\n\n'));
      // Render immediately, because the editor may close next, and the saved lines would still count as unsaved.
      flushSync(() => {
        setBase(saved);
        setRows(rowsOf(saved));
        setSaver(createLinesSaver({ momentId, transcript: saved }));
        setSavedAt(Date.now());
      });
      onSaved();
      events.ended('submitted', changes.length);
      return outcome;
    }
    if (isMounted()) show(reasonOf(outcome), 'error');
    return outcome;
  }

  /** Saves all lines. If a save is already running, returns the outcome of that save. */
  function save(): Promise<SaveOutcome> {
    setHasEmptyLine(false);
    const saving = once(() => send(saver.textOf(rows)));
    void follow(saving.then((outcome) => outcome === 'saved'));
    return saving;
  }

  function decide(decision: 'now' | 'later' | 'not_selected'): void {
    if (answered.current || savedAt === undefined) return;
    answered.current = true;
    events.decided(decision, savedAt);
  }
  function end(): void {
    const hasFailed = giveUp();
    onDone();
    // After a failed save, load the newest transcript, because other people may have changed the lines.
    if (hasFailed) refreshMoment(momentId).catch(() => {});
  }

  const isTooLong = mostLines > 0 && rows.length > mostLines;
  const refusal = isTooLong
    ? t('detail.transcriptTooManySegments', { n: mostLines })
    : rows.some(isBlank)
      ? t('detail.transcriptEmptySegment')
      : undefined;
  /** Saves the lines and closes the editor, before another action uses the transcript. */
  const finish = useEffectEvent(async () => {
    if (isChanged && refusal) {
      setHasEmptyLine(true);
      throw new Error(refusal);
    }
    const outcome = isChanged ? await save() : 'saved';
    if (outcome !== 'saved') throw new Error(reasonOf(outcome));
    end();
    return true;
  });
  useEffect(() => holdDocument(transcriptDocumentId(momentId), () => finish()), [momentId]);

  const leave = useEffectEvent(() => {
    decide('not_selected');
    // Warn the user that an emptied line has kept its old text.
    if (!isSettled() && rows.some((row) => row.segment_id && isBlank(row)))
      show(t('detail.transcriptEmptiedKept'), 'warning');
    const isSaving = isChanged && !isSettled();
    if (!isSaving && savedAt === undefined)
      events.ended('abandoned', saver.editsFor(saver.textOf(filled)).length);
  });
  useEffect(() => () => leave(), []);

  return {
    rows,
    lines,
    runId,
    revision: base.revision,
    busy,
    isTooLong,
    refusal: isTooLong || hasEmptyLine ? refusal : undefined,
    isSaved: savedAt !== undefined,
    isChanged,
    refuseEmptyLines: () => setHasEmptyLine(true),
    save,
    cancel: end,
    /** Closes the editor after the user has decided whether to regenerate the summary. */
    endWith(decision: 'now' | 'later'): void {
      decide(decision);
      end();
    },
  };
}
