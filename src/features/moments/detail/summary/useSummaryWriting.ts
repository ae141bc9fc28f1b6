import type { Moment } from '#models/moments/moment.ts';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { useProcessingToast } from '../../processing/useProcessingToast.ts';
import { useRegenerateQuestion } from '../../processing/useRegenerateQuestion.ts';
import { openDetail } from '../../store/state.ts';
import { transcriptDocumentId } from '../../transcript/edit/transcriptSaver.ts';

/**
 * Returns functions that generate a summary, for the first time or again. They resolve when the user has answered the
 * question whether the existing summary may be replaced.
 */
export function useSummaryWriting(id: number) {
  const report = useErrorToast();
  const reportOutcome = useProcessingToast();
  const [askToRegenerate, confirmRegenerateDialog] = useRegenerateQuestion(id);
  const processMoment = useMomentStore((store) => store.processMoment);
  const regenerateMomentSummary = useMomentStore((store) => store.regenerateMomentSummary);

  /** Asks whether the existing summary may be replaced. Returns the moment if the user agrees. */
  async function agreeToReplace(): Promise<Moment | undefined> {
    const summary = openDetail(useMomentStore.getState(), id)?.summary_document;
    // Save open editors first, because the new summary must contain all edits of the transcript.
    try {
      await finishDocumentEditing(summary?.document_id ?? '');
      await finishDocumentEditing(transcriptDocumentId(id));
    } catch (failure) {
      report(failure);
      return undefined;
    }
    return askToRegenerate();
  }

  return {
    confirmRegenerateDialog,
    async handleGenerate() {
      // A moment whose processing has failed may still have its previous summary, so ask before replacing it.
      const summary = openDetail(useMomentStore.getState(), id)?.summary_document;
      if (!summary || (await agreeToReplace())) void reportOutcome(id, processMoment(id));
    },
    async handleRegenerate() {
      const moment = await agreeToReplace();
      if (moment) void reportOutcome(id, regenerateMomentSummary(id, moment.transcript_revision));
    },
  };
}
