/*
 * Runs the deletion of a recording from the question to the toast, and returns the state that rows
 * need to show it. A call to remove enters runAlone, asks through isConfirmed, deletes in the
 * store, then leaves the deleted moment and reports success. The caller must render the returned
 * dialog, or the question can't appear. The abort signal and the location key guard the steps
 * after each wait.
 */
import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { deletionHint } from '#features/moments/timeline/selection/deletionHint.ts';
import { leaveDeletedMoment } from '#features/moments/timeline/selection/leaveDeletedMoment.ts';
import { useRecordingProtection } from '#features/moments/timeline/selection/useRecordingProtection.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { recordingMomentId } from '#features/recorderState/recordingMomentId.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useLatestLocation } from '#routing/navigation.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useUnmountSignal } from '#ui/base/useUnmountSignal.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Lets the user delete one recording at a time, after a confirmation. */
export function useRecordingDelete() {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const refuses = useRecordingProtection();
  const { key: page } = useLocation();
  const location = useLatestLocation();
  const userId = useAuthStore(({ user }) => user?.id);
  const protectedId = useRecorderStore(recordingMomentId);
  const [confirm, dialog, cancel] = useConfirm();
  const [busy, runAlone] = useOneAtATime();
  // Stays undefined while the question is open, since it is set only after the user agrees.
  const [deletingId, setDeletingId] = useState<number>();
  const lifeSignal = useUnmountSignal();

  // The question is declined when the page or the user changes.
  useEffect(() => cancel, [cancel, page, userId]);

  // Checks the protection twice: before asking, so that no pointless question appears, and again
  // with the answer.
  async function isConfirmed(moment: Moment, title: string): Promise<boolean> {
    if (refuses(moment.id)) return false;
    // The key differs for each navigation, even one to the same path, so any navigation during the
    // question turns a yes into a no.
    const askedAt = location.current.key;
    const isAgreed = await confirm({
      title: t('timeline.deleteTitle', { title }),
      description: deletionHint([moment]),
      confirmLabel: t('common.delete'),
      danger: true,
    });
    // Meanwhile, the user may have continued the recording.
    return isAgreed && location.current.key === askedAt && !refuses(moment.id);
  }

  const remove = (moment: Moment, title: string) =>
    runAlone(async () => {
      const { id } = moment;
      // Taken before the question, so that an unmount during the question also counts.
      const signal = lifeSignal();
      if (!(await isConfirmed(moment, title)) || signal.aborted) return;
      setDeletingId(id);
      try {
        await useMomentStore.getState().deleteMoment(id);
        // The recording is already deleted here. After an unmount, only the navigation and the
        // toast are skipped.
        if (signal.aborted) return;
        leaveDeletedMoment(id);
        show(t('timelineSelection.deleted', { count: 1 }), 'success');
      } catch (failure) {
        if (!signal.aborted) report(failure, { message: t('common.deleteFailed') });
      } finally {
        // Runs after success, failure and the early return alike, so no row stays marked as being
        // deleted.
        setDeletingId(undefined);
      }
    });

  return {
    // Drops the promise, so it can serve as a plain event handler. Failures of the deletion are
    // reported inside.
    remove: (moment: Moment, title: string) => void remove(moment, title),
    busy,
    protectedId,
    deletingId,
    dialog,
  };
}
