import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { singleFlight } from '#base/singleFlight.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentTextPlace } from '#models/moments/momentTextPlace.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { holdDocument } from '#ui/saving/documentTurns.ts';
import { type SaveOutcome, unsavedReasons } from '#ui/saving/saveOutcome.ts';
import { storeDraft } from '#ui/saving/storedDraft.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { batchEvents } from './batchEvents.ts';
import { filledRows, isBlank, isRewritten, lineActions, newWords, rowsOf } from './draftRows.ts';
import type { Line } from './transcriptLines.ts';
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
  const [runId] = useState(transcript.run_id || summaryRunId || '');
  const [events] = useState(() => batchEvents(runId));

  /** The saved lines. After each save, they are opened anew. */
  const [opened, setOpened] = useState(() => createLinesSaver({ momentId, transcript }));
  /** The lines in the editor. */
  const [rows, setRows] = useState(() => rowsOf(transcript));
  const [lines] = useState(() => lineActions(setRows));
  const [isSaved, setSaved] = useState(false);
  /** Set when the user has tried to save although some lines are empty. */
  const [showsRefusal, setShowsRefusal] = useState(false);

  const filled = filledRows(opened.transcript, rows);
  const isChanged = isRewritten(opened.transcript, rows);
  const place = { kind: 'transcript', momentId } satisfies MomentTextPlace;
  const offerText = useUnsavedTextToast();
  const unsavedText = useUnsavedText(() => newWords(opened.transcript, rows), {
    place,
    isChanged: isRewritten(opened.transcript, filled),
    saveAfterLeaving: () => send(opened.linesOf(filled)),
  });
  const isClosedByUser = useRef(false);

  const isTooLong = mostLines > 0 && rows.length > mostLines;
  function refusalOf(): string | undefined {
    if (isTooLong) return t('detail.transcriptTooManySegments', { n: mostLines });
    return rows.some(isBlank) ? t('detail.transcriptEmptySegment') : undefined;
  }

  function reasonOf(outcome: SaveOutcome): string {
    if (outcome === 'conflict') return t('detail.transcriptConflict');
    return t(unsavedReasons[outcome] ?? 'common.saveFailed');
  }

  async function send(edited: Line[]): Promise<SaveOutcome> {
    const changes = opened.editsFor(edited);
    const { outcome, transcript: newest, refused } = await opened.save(edited);
    if (outcome === 'conflict' || refused.length > 0)
      events.refused(opened.transcript.revision, newest.revision, changes);
    if (outcome !== 'saved') {
      if (isMounted()) show(reasonOf(outcome), 'error');
      return outcome;
    }
    events.saved(changes.length);
    // If another person has changed the same lines, offer the user's text for copying.
    const refusedText = refused.filter(Boolean).join('\n\n');
    offerText(refusedText, storeDraft(refusedText, place).remove);
    // Render immediately, because the editor may close next, and the saved lines would still count as unsaved.
    flushSync(() => {
      setOpened(createLinesSaver({ momentId, transcript: newest }));
      setRows(rowsOf(newest));
      setSaved(true);
    });
    onSaved();
    return outcome;
  }

  const [busy, setBusy] = useState(false);
  const [once] = useState(() =>
    singleFlight(async (work: () => Promise<SaveOutcome>) => {
      setBusy(true);
      return work().finally(() => setBusy(false));
    }),
  );
  /** Saves all lines. If a save is already running, returns the outcome of that save. */
  function save(): Promise<SaveOutcome> {
    setShowsRefusal(false);
    const saving = once(() => send(opened.linesOf(rows)));
    void unsavedText.submit(async () => (await saving) === 'saved');
    return saving;
  }

  function close(): void {
    isClosedByUser.current = true;
    const hasFailed = unsavedText.cancel();
    onDone();
    if (!hasFailed) return;
    // Load the newest transcript, because other people may have changed the lines.
    const { refreshMoment } = useMomentStore.getState();
    refreshMoment(momentId).catch(() => {});
  }

  /** Saves the lines and closes the editor, before another action uses the transcript. */
  const finish = useEffectEvent(async () => {
    const refusal = isChanged ? refusalOf() : undefined;
    if (refusal) {
      setShowsRefusal(true);
      throw new Error(refusal);
    }
    const outcome = isChanged ? await save() : 'saved';
    if (outcome !== 'saved') throw new Error(reasonOf(outcome));
    close();
    return true;
  });
  useEffect(() => holdDocument(transcriptDocumentId(momentId), () => finish()), [momentId]);

  const leave = useEffectEvent(() => {
    events.decided('not_selected');
    // `useUnsavedText` saves the changes of a user who goes to another page.
    const isSavedNow = isChanged && !isClosedByUser.current;
    if (!isSavedNow) events.abandoned(opened.editsFor(opened.linesOf(filled)).length);
    // Warn the user that an emptied line has kept its old text.
    if (!isClosedByUser.current && rows.some((row) => row.segment_id && isBlank(row)))
      show(t('detail.transcriptEmptiedKept'), 'warning');
  });
  useEffect(() => () => leave(), []);

  return {
    rows,
    lines,
    runId,
    revision: opened.transcript.revision,
    busy,
    isTooLong,
    refusal: isTooLong || showsRefusal ? refusalOf() : undefined,
    isSaved,
    isChanged,
    refuseEmptyLines: () => setShowsRefusal(true),
    save,
    cancel: close,
    /** Closes the editor after the user has decided whether to regenerate the summary. */
    endWith(decision: 'now' | 'later'): void {
      events.decided(decision);
      close();
    },
  };
}
