import { useTranslation } from '#texts/texts.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useMomentStore } from '../momentStore.ts';
import { openDetail } from '../store/state.ts';

/** Asks before a summary is written anew: what somebody has edited in it would be lost. */
export function useRegenerateQuestion(momentId: number) {
  const { t } = useTranslation();
  const [confirm, dialog] = useConfirm();
  function isEdited(): boolean {
    const { summary_document } = openDetail(useMomentStore.getState(), momentId) ?? {};
    return !!summary_document?.sections.some(({ origin }) => origin === 'user_edited');
  }
  const isWanted = () =>
    confirm({
      title: t('detail.regenerateConfirm'),
      description: isEdited() ? t('detail.regenerateEditedHint') : undefined,
      confirmLabel: t('common.regenerate'),
    });
  return { isEdited, isWanted, dialog };
}
