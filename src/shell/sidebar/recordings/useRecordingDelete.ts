import { useCallback, useEffect, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { deletionHint } from '#features/moments/timeline/selection/deletionHint.ts';
import { useRecordingProtection } from '#features/moments/timeline/selection/useRecordingProtection.ts';
import { useLatestLocation } from '#routing/navigation.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { recordingMomentId } from '#features/recorderState/recordingMomentId.ts';
import { leaveDeletedMoment } from '#features/moments/timeline/selection/leaveDeletedMoment.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface Deletion {
  id: number;
  /** Whether the user has confirmed the deletion. */
  running: boolean;
}

/**
 * Lets the user delete one recording at a time, after a confirmation. The confirmation closes when the page or the user
 * changes.
 */
export function useRecordingDelete() {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const refuses = useRecordingProtection();
  const { key: page } = useLocation();
  const here = useLatestLocation();
  const userId = useAuthStore(({ user }) => user?.id);
  const protectedId = useRecorderStore(recordingMomentId);
  const [confirm, dialog, cancel] = useConfirm();
  const [deletion, setDeletion] = useState<Deletion>();
  /** Identifies the current deletion. The results of earlier deletions are ignored. */
  const current = useRef<object>(undefined);

  const end = useCallback(() => {
    current.current = undefined;
    setDeletion(undefined);
  }, []);
  useEffect(() => cancel, [cancel, page]);
  useEffect(() => {
    const abandon = () => {
      cancel();
      end();
    };
    const stopListening = onSessionReset(abandon);
    return () => {
      stopListening();
      abandon();
    };
  }, [cancel, end, userId]);

  async function remove(moment: Moment, title: string) {
    const { id } = moment;
    if (current.current || refuses(id)) return;
    const mine = {};
    const isValid = () => current.current === mine;
    const askedAt = here.current.key;
    current.current = mine;
    setDeletion({ id, running: false });
    const confirmed = await confirm({
      title: t('timeline.deleteTitle', { title }),
      description: deletionHint([moment]),
      confirmLabel: t('common.delete'),
      danger: true,
    });
    if (!isValid()) return;
    if (!confirmed || here.current.key !== askedAt || refuses(id)) {
      end();
      return;
    }
    setDeletion({ id, running: true });
    try {
      await useMomentStore.getState().deleteMoment(id);
      if (!isValid()) return;
      leaveDeletedMoment(id);
      show(t('timelineSelection.deleted', { count: 1 }), 'success');
    } catch (failure) {
      if (!isValid()) return;
      report(failure, { message: t('common.deleteFailed') });
    }
    end();
  }

  return {
    remove: (moment: Moment, title: string) => void remove(moment, title),
    busy: deletion !== undefined,
    protectedId,
    deletingId: deletion?.running ? deletion.id : undefined,
    dialog,
  };
}
