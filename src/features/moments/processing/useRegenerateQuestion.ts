import { useTranslation } from '#i18n/texts.ts';
import { finishDocumentEditing } from '#ui/saving/documentTurns.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../momentStore.ts';
import { openDetail } from '../store/state.ts';
import { isSummaryEdited } from './isSummaryEdited.ts';

/** Asks before a summary is written anew: what somebody has edited in it would be lost. */
export function useRegenerateQuestion(momentId: number) {
  const { t } = useTranslation();
  const show = useToast();
  const [confirm, dialog] = useConfirm();
  const detail = () => openDetail(useMomentStore.getState(), momentId);
  const isEdited = () => isSummaryEdited(detail());
  /** Saves what is being written in the summary, so that the question tells of it. */
  async function finishEditing(): Promise<boolean> {
    const isFinished = await finishDocumentEditing(detail()?.summary_document?.document_id ?? '');
    if (!isFinished) show(t('common.saveFailed'), 'error');
    return isFinished;
  }
  const isWanted = () =>
    confirm({
      title: t('detail.regenerateConfirm'),
      description: isEdited() ? t('detail.regenerateEditedHint') : undefined,
      confirmLabel: t('common.regenerate'),
    });
  return { finishEditing, isEdited, isWanted, dialog };
}
