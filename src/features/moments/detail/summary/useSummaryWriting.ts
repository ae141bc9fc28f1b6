import { useRef, useState } from 'react';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { useRegenerateQuestion } from '../../processing/useRegenerateQuestion.ts';
import { useProcessingToast } from '../../processing/useProcessingToast.ts';
import { transcriptTurn } from '../../transcript/edit/transcriptSaver.ts';

/** Has the summary of a moment written, for the first time or anew. */
export function useSummaryWriting(id: number) {
  const { t } = useTranslation();
  const show = useToast();
  const tell = useProcessingToast();
  const question = useRegenerateQuestion(id);
  const processMoment = useMomentStore((store) => store.processMoment);
  const regenerateMomentSummary = useMomentStore((store) => store.regenerateMomentSummary);
  const rereadMoment = useMomentStore((store) => store.rereadMoment);
  /** Something was saved that the summary does not know. */
  const [sourceTextSaved, setSourceTextSaved] = useState(false);
  const saves = useRef(0);

  return {
    confirmRegenerateDialog: question.dialog,
    sourceTextSaved,
    noteSourceTextSaved() {
      saves.current += 1;
      setSourceTextSaved(true);
      // Without it, the page is read again when its user comes back to it.
      rereadMoment(id).catch(() => {});
    },
    /** A summary of it was written in another way. */
    forgetSavedText: () => setSourceTextSaved(false),
    handleGenerate: () => tell(id, processMoment(id)),
    async handleRegenerate(expectedTranscriptRevision: number) {
      if (!(await question.finishEditing()) || !(await question.isWanted())) return;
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
      if (written && saves.current === known) setSourceTextSaved(false);
    },
  };
}
