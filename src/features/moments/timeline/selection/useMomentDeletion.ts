/*
 * Runs the deletion of one moment as a chain: recording protection, confirmation, both session and
 * protection checks, then the store's delete and leaving the moment's page. The hook returns the
 * trigger together with the dialog, which the caller must render, because the question is asked
 * through it.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { timelineTitle } from '../row/timelineTitle.ts';
import { deletionHint } from './deletionHint.ts';
import { leaveDeletedMoment } from './leaveDeletedMoment.ts';
import { useRecordingProtection } from './useRecordingProtection.ts';

/** Deletes a moment after the user has confirmed it. */
export function useMomentDeletion() {
  const { t } = useTranslation();
  const show = useToast();
  const refuses = useRecordingProtection();
  const [confirm, dialog] = useConfirm();

  async function remove(moment: Moment) {
    // Taken before the first await, so that the later checks compare with the session in which the
    // user asked.
    const isSameSession = sessionGuard();
    if (refuses(moment.id)) return;
    const { timelineAiTitles, deleteMoment } = useMomentStore.getState();
    const confirmed = await confirm({
      title: t('timeline.deleteTitle', { title: timelineTitle(moment, timelineAiTitles) }),
      description: deletionHint([moment]),
      confirmLabel: t('common.delete'),
      danger: true,
    });
    // Check again, because a recording may have started while the dialog was open.
    if (!confirmed || !isSameSession() || refuses(moment.id)) return;
    try {
      await deleteMoment(moment.id);
      if (isSameSession()) leaveDeletedMoment(moment.id);
    } catch (failure) {
      // After a change of session the failure is dropped, so the new session gets no message about
      // a moment of the old one.
      if (isSameSession())
        show(t('timeline.deleteFailed', { reason: errorMessage(failure) }), 'error');
    }
  }

  return { remove: (moment: Moment) => void remove(moment), dialog };
}
