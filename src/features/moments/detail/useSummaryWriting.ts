/*
 * Starts the writing of a moment's summary through the store, tells the user the outcome, and
 * counts saves to know whether the source text has changed since the last rewrite. A rewrite asks
 * for confirmation first, while `handleGenerate` starts at once.
 */
import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import type { MomentDetail } from '../momentDetail.ts';
import { useMomentStore } from '../momentStore.ts';
import { useMomentProcessingNotice } from '../processing/useMomentProcessingNotice.ts';

/** Has the summary of a moment written, for the first time or anew. */
export function useSummaryWriting(id: number, detail?: MomentDetail) {
  const { t } = useTranslation();
  const notify = useMomentProcessingNotice();
  const [confirm, confirmRegenerateDialog] = useConfirm();
  const processMoment = useMomentStore((store) => store.processMoment);
  const regenerateMomentSummary = useMomentStore((store) => store.regenerateMomentSummary);
  /** How often the written text of the moment was saved, and how often of that its summary knows. */
  const [saves, setSaves] = useState(0);
  const [summedUpSaves, setSummedUpSaves] = useState(0);

  // Turns a rejection into a notice and false, so the handlers needn't catch it. Work that
  // resolves to false gives no notice.
  async function tellOutcome(work: Promise<boolean>): Promise<boolean> {
    try {
      const isWritten = await work;
      if (isWritten) notify();
      return isWritten;
    } catch (failure) {
      notify(failure, t('errors.summaryFailed'));
      return false;
    }
  }

  return {
    confirmRegenerateDialog,
    sourceTextSaved: saves > summedUpSaves,
    noteSourceTextSaved: () => setSaves((count) => count + 1),
    handleGenerate: () => tellOutcome(processMoment(id)),
    async handleRegenerate(expectedTranscriptRevision: number) {
      const edited = detail?.summary_document?.sections.some(
        ({ origin }) => origin === 'user_edited',
      );
      const confirmed = await confirm({
        title: t('detail.regenerateConfirm'),
        description: edited ? t('detail.regenerateEditedHint') : undefined,
        confirmLabel: t('common.regenerate'),
      });
      if (!confirmed) return;
      const written = await tellOutcome(regenerateMomentSummary(id, expectedTranscriptRevision));
      // `saves` is the count from the render that created this handler. If it was 2 and a third
      // save arrives during the rewrite, 3 > 2 keeps `sourceTextSaved` true.
      if (written) setSummedUpSaves(saves);
    },
  };
}
