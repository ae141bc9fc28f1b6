import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { outcomeOf, type SaveOutcome } from '#ui/saving/autosave.ts';
import { unsavedReasons } from '#ui/saving/unsavedReasons.ts';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { batchEvents } from './batchEvents.ts';
import { filledRows, isBlank, isRewritten, lineActions, newWords, rowsOf } from './draftRows.ts';
import { createLinesSaver } from './transcriptSaver.ts';

interface TranscriptBatchOptions {
  momentId: number;
  summaryRunId?: string;
  transcript: EditableTranscript;
  onSaved: () => void;
  onDone: () => void;
}

/** All lines of a transcript while they are edited, until they are saved together. */
export function useTranscriptBatch({
  momentId,
  summaryRunId,
  transcript,
  onSaved,
  onDone,
}: TranscriptBatchOptions) {
  const { t } = useTranslation();
  const show = useToast();
  const { refreshMoment } = useMomentStore.getState();
  const [runId] = useState(transcript.run_id || summaryRunId || '');
  const [events] = useState(() => batchEvents(runId));
  const [base, setBase] = useState(transcript);
  const [saver, setSaver] = useState(() => createLinesSaver({ momentId, transcript }));
  const [rows, setRows] = useState(() => rowsOf(transcript));
  const [lines] = useState(() => lineActions(setRows));
  const [hasEmptyLine, setHasEmptyLine] = useState(false);
  const [savedAt, setSavedAt] = useState<number>();
  const [busy, run] = useOneAtATime();
  const answered = useRef(false);
  const filled = filledRows(base, rows);
  const isChanged = isRewritten(base, rows);
  const { offer, follow, giveUp, hasLeft, isSettled } = useUnsubmitted({
    place: { kind: 'transcript', momentId },
    isChanged: isRewritten(base, filled),
    save: send,
    readValue: () => saver.textOf(filled),
    readWords: () => newWords(base, rows),
  });

  async function send(lines: string): Promise<SaveOutcome> {
    const changes = saver.editsFor(lines);
    const outcome = await saver.save(lines).catch(outcomeOf);
    const saved = saver.newest();
    const isRefused = outcome === 'conflict';
    if (isRefused || saver.refused.length > 0)
      events.refused(base.revision, saved.revision, changes);
    if (outcome === 'saved') {
      // Their writer gets the words of lines that somebody else has changed, too.
      offer(saver.refused.filter(Boolean).join('\n\n'));
      setBase(saved);
      setRows(rowsOf(saved));
      setSaver(createLinesSaver({ momentId, transcript: saved }));
      setSavedAt(Date.now());
      onSaved();
      events.ended('submitted', changes.length);
      return outcome;
    }
    const reason = isRefused ? 'detail.transcriptConflict' : unsavedReasons[outcome];
    if (!hasLeft()) show(t(reason ?? 'common.saveFailed'), 'error');
    return outcome;
  }

  function decide(decision: 'now' | 'later' | 'not_selected'): void {
    if (answered.current || savedAt === undefined) return;
    answered.current = true;
    events.decided(decision, savedAt);
  }
  function end(): void {
    const hasFailed = giveUp();
    onDone();
    // Others may have changed the lines, or nobody has answered to the save.
    if (hasFailed) refreshMoment(momentId).catch(() => {});
  }
  const leave = useEffectEvent(() => {
    decide('not_selected');
    // Whoever emptied a line may have wanted nobody to read it any more.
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
    hasEmptyLine: hasEmptyLine && rows.some(isBlank),
    isSaved: savedAt !== undefined,
    isChanged,
    refuseEmptyLines: () => setHasEmptyLine(true),
    async save(): Promise<void> {
      setHasEmptyLine(false);
      await follow(run(() => send(saver.textOf(rows))).then((outcome) => outcome === 'saved'));
    },
    cancel: end,
    /** Whoever was asked whether there is to be a new summary has answered. */
    endWith(decision: 'now' | 'later'): void {
      decide(decision);
      end();
    },
  };
}
