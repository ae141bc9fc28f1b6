import type { Moment } from '#models/moments/moment.ts';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { useRegenerateQuestion } from '../../processing/useRegenerateQuestion.ts';
import { useProcessingToast } from '../../processing/useProcessingToast.ts';
import { openDetail } from '../../store/state.ts';
import { transcriptTurn } from '../../transcript/edit/transcriptSaver.ts';

/** Has the summary of a moment written, for the first time or anew. */
export function useSummaryWriting(id: number) {
  const report = useErrorToast();
  const tell = useProcessingToast();
  const [askToRegenerate, confirmRegenerateDialog] = useRegenerateQuestion(id);
  const processMoment = useMomentStore((store) => store.processMoment);
  const regenerateMomentSummary = useMomentStore((store) => store.regenerateMomentSummary);

  /** Gives the moment once its user has agreed that the summary which is there gives way. */
  async function agreeToReplace(): Promise<Moment | undefined> {
    const summary = openDetail(useMomentStore.getState(), id)?.summary_document;
    // What is still being typed is asked about, or belongs into the new summary.
    try {
      await finishDocumentEditing(summary?.document_id ?? '');
      await finishDocumentEditing(transcriptTurn(id));
    } catch (failure) {
      report(failure);
      return undefined;
    }
    return askToRegenerate();
  }

  return {
    confirmRegenerateDialog,
    async handleGenerate() {
      // A failure has left the summary before it.
      const isThere = openDetail(useMomentStore.getState(), id)?.summary_document;
      if (!isThere || (await agreeToReplace())) await tell(id, processMoment(id));
    },
    async handleRegenerate() {
      const moment = await agreeToReplace();
      if (moment) await tell(id, regenerateMomentSummary(id, moment.transcript_revision));
    },
  };
}
