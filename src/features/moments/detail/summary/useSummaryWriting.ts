import { useRef, useState } from 'react';
import { storedText } from '#base/stored.ts';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { useTranslation } from '#texts/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { knownMoment, type MomentState } from '../../store/state.ts';
import { useRegenerateQuestion } from '../../processing/useRegenerateQuestion.ts';
import { useToldProcessing } from '../../processing/useToldProcessing.ts';
import { transcriptTurn } from '../../transcript/edit/transcriptSaver.ts';

/** Names the summary that does not know what was saved on this device since. */
const outdatedSummary = (momentId: number) => storedText(`vorlane.outdatedSummary.${momentId}`);

/** Another one is written by another run, or by the same one in another processing. */
function summaryName(state: MomentState, momentId: number): string | undefined {
  const moment = knownMoment(state, momentId);
  return moment && `${moment.summary_run_id}:${moment.processing_generation}`;
}

/** Has the summary of a moment written, for the first time or anew. */
export function useSummaryWriting(id: number) {
  const { t } = useTranslation();
  const show = useToast();
  const tell = useToldProcessing();
  const question = useRegenerateQuestion(id);
  const processMoment = useMomentStore((store) => store.processMoment);
  const regenerateMomentSummary = useMomentStore((store) => store.regenerateMomentSummary);
  const [outdated, setOutdated] = useState(() => outdatedSummary(id).read());
  /** Something was saved that the summary does not know. One that was written elsewhere since does. */
  const sourceTextSaved = useMomentStore(
    (store) => outdated !== undefined && outdated === summaryName(store, id),
  );
  const saves = useRef(0);

  function noteOutdated(): void {
    const name = summaryName(useMomentStore.getState(), id);
    // After the end of the session nothing is known of it.
    if (name === undefined) return;
    outdatedSummary(id).write(name);
    setOutdated(name);
  }
  function forgetSavedText(): void {
    outdatedSummary(id).remove();
    setOutdated(undefined);
  }

  return {
    confirmRegenerateDialog: question.dialog,
    sourceTextSaved,
    noteSourceTextSaved() {
      saves.current += 1;
      noteOutdated();
    },
    /** A summary of it was written in another way. */
    forgetSavedText,
    handleGenerate: () => tell(id, processMoment(id)),
    async handleRegenerate(expectedTranscriptRevision: number) {
      if (!(await question.isWanted())) return;
      // What is still being typed belongs into the summary.
      if (!(await finishDocumentEditing(transcriptTurn(id)))) {
        show(t('common.saveFailed'), 'error');
        return;
      }
      const known = saves.current;
      const { currentDetail } = useMomentStore.getState();
      const saved = currentDetail?.moment.id === id ? currentDetail.moment.transcript_revision : 0;
      const revision = Math.max(expectedTranscriptRevision, saved);
      const written = await tell(id, regenerateMomentSummary(id, revision));
      // What was saved meanwhile came too late for it.
      const isLate = saves.current !== known;
      if (written && !isLate) forgetSavedText();
      else if (isLate || sourceTextSaved) noteOutdated();
    },
  };
}
