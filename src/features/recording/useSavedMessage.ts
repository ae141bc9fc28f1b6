import { useEffect, useEffectEvent } from 'react';
import { showSavedMoment, showSound } from '#features/recorderState/changes.ts';
import { hasSound } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { takeSavedRecording } from '#features/recorderState/savedBeforeReload.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { useRecordingUploadRecoveryNotices } from '#features/upload/copies/notices.ts';
import { concernsUser } from '#features/upload/ui/queueTotals.ts';
import { useTranslation } from '#i18n/texts.ts';
import { openAppPath, useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useUnopenedRecording } from './unopenedRecording.ts';

type Sound = NonNullable<RecorderState['lastSound']>;

/**
 * The last result that was shown. Stored outside the component, which is mounted again when the frame around the page
 * changes.
 */
let lastShown: Sound | undefined;

/** Ends the notice about the last recording when the user opens its moment or records again. */
function useEndOfNotice(): void {
  const path = useCurrentPath();
  const unopenedId = useUnopenedRecording(({ momentId }) => momentId);
  const isNextRecorded = useRecorderStore(hasSound);
  const isOutdated =
    unopenedId !== undefined && (isNextRecorded || path === appRoutes.moment(unopenedId));
  useEffect(() => {
    if (isOutdated) useUnopenedRecording.getState().forget();
  }, [isOutdated]);
}

/** Shows a toast when a recording has been saved, or when its sound still waits on this device for the upload. */
export function useSavedMessage({ hasRecoveryCard }: { hasRecoveryCard: boolean }): void {
  const { t } = useTranslation();
  const show = useToast();
  const lastSound = useRecorderStore((recorder) => recorder.lastSound);
  const showResult = useEffectEvent((sound: Sound) => {
    if (sound === 'waits here') {
      const { items } = useRecordingUploadRecoveryNotices.getState();
      const isOnCard = items.some((item) => concernsUser(item, navigator.onLine));
      if (!hasRecoveryCard || !isOnCard) show(t('record.waitingToast'), 'info');
      return;
    }
    const { momentId: id } = sound;
    const open = { label: t('common.view'), onClick: () => openAppPath(appRoutes.moment(id)) };
    const dismiss = show(t('record.savedToast'), 'success', { action: open });
    useUnopenedRecording.getState().keep(id, dismiss);
  });
  useEffect(() => {
    const saved = takeSavedRecording();
    if (!saved) return;
    showSavedMoment(saved.momentId, saved.recordingKey);
    if (!saved.isWaiting) showSound({ momentId: saved.momentId });
  }, []);
  useEffect(() => {
    if (lastSound && lastSound !== lastShown) showResult(lastSound);
    lastShown = lastSound;
  }, [lastSound]);
  useEndOfNotice();
}
