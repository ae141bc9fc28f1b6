import { useRef, useState } from 'react';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { useRegenerateQuestion } from '../../processing/useRegenerateQuestion.ts';
import { useProcessingToast } from '../../processing/useProcessingToast.ts';
import { openDetail } from '../../store/state.ts';
import { transcriptTurn } from '../../transcript/edit/transcriptSaver.ts';

/** Has the summary of a moment written, for the first time or anew. */
export function useSummaryWriting(id: number) {
  const { t } = useTranslation();
  const show = useToast();
  const tell = useProcessingToast();
  const [askToRegenerate, confirmRegenerateDialog] = useRegenerateQuestion(id);
  const processMoment = useMomentStore((store) => store.processMoment);
  const regenerateMomentSummary = useMomentStore((store) => store.regenerateMomentSummary);
  const rereadMoment = useMomentStore((store) => store.rereadMoment);
  /** Something was saved that the summary does not know. */
  const [sourceTextSaved, setSourceTextSaved] = useState(false);
  const saves = useRef(0);

  return {
    confirmRegenerateDialog,
    sourceTextSaved,
    noteSourceTextSaved() {
      saves.current += 1;
      setSourceTextSaved(true);
      // Without it, the page is read again when its user comes back to it.
      rereadMoment(id).catch(() => {});
    },
    handleGenerate: () => tell(id, processMoment(id)),
    async handleRegenerate() {
      const summary = openDetail(useMomentStore.getState(), id)?.summary_document;
      // What is still being typed is asked about, or belongs into the new summary.
      for (const turn of [summary?.document_id ?? '', transcriptTurn(id)]) {
        if (await finishDocumentEditing(turn)) continue;
        show(t('common.saveFailed'), 'error');
        return;
      }
      const moment = await askToRegenerate();
      if (!moment) return;
      const known = saves.current;
      const written = await tell(id, regenerateMomentSummary(id, moment.transcript_revision));
      // What was saved meanwhile came too late for it.
      if (written && saves.current === known) setSourceTextSaved(false);
    },
  };
}
