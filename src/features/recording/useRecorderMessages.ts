import { useEffect, useEffectEvent } from 'react';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { hasSound, isPaused, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { missingSound } from '#features/recorderState/recordingStatus.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useRecordingUploadRecoveryNotices } from '#features/upload/copies/notices.ts';
import { isOnRecoveryCard } from '#features/upload/ui/queueTotals.ts';
import {
  scheduleNotificationPermission,
  showNotification,
} from '#features/schedules/reminders/notificationPermission.ts';
import { useMicrophoneSettings } from '#features/microphone/choice/useMicrophoneSettings.ts';
import { isLiveSessionVisible } from './liveSessionVisibility.ts';
import { useUnopenedRecording } from './unopenedRecording.ts';
import { useSavedMessage } from './useSavedMessage.ts';

/**
 * Shows toasts on every page: why sound is missing, how the last recording has ended, and why the next one did not
 * begin.
 */
export function useRecorderMessages(hasRecoveryCard: boolean): void {
  const { t } = useTranslation();
  const { openSettings } = useMicrophoneSettings();
  const report = useErrorToast();
  const showToast = useToast();
  const { clearError, clearFinishError } = useRecorderStore.getState();

  useSavedMessage(hasRecoveryCard);
  const path = useCurrentPath();
  const unopenedId = useUnopenedRecording(({ momentId }) => momentId);
  const isNextRecorded = useRecorderStore(hasSound);
  const isOutdated =
    unopenedId !== undefined && (isNextRecorded || path === appRoutes.moment(unopenedId));
  useEffect(() => {
    if (isOutdated) useUnopenedRecording.getState().forget();
  }, [isOutdated]);

  const isWide = useTabletOrWider();
  const isLiveVisible =
    useRecorderStore((recorder) => isLiveSessionVisible(recorder, !isWide)) &&
    path === appRoutes.record;
  const isUnderWay = useRecorderStore(isRecordingUnderWay);
  const isStarting = useRecorderStore(({ phase }) => phase === 'starting');
  // The live view, which opens after a start, and the permission prompt show these errors themselves.
  const error = useRecorderStore((recorder) =>
    isLiveVisible || isStarting || recorder.permissionIssue ? undefined : recorder.error,
  );
  const missing = useRecorderStore(missingSound);
  // On a phone, the toast would cover the live view. Lost system audio has a toast of its own, with a button.
  const isMissingShownElsewhere =
    (isLiveVisible && !isWide) || missing === 'errors.systemAudioInterrupted';
  const missingMessage = missing === undefined || isMissingShownElsewhere ? undefined : t(missing);

  const showMessage = useEffectEvent((message: string) => {
    // If another application uses the microphone, the toast lets the user choose another microphone.
    const canChoose = message === t('errors.micBusy') && !isUnderWay;
    return showToast(message, error ? 'error' : 'warning', {
      persistent: true,
      action: canChoose ? { label: t('microphone.choose'), onClick: openSettings } : undefined,
      onClose() {
        // During a recording, the live view still shows the error.
        if (error && !isRecordingUnderWay(useRecorderStore.getState())) clearError();
      },
    });
  });
  const message = error ?? missingMessage;
  // The toast stays until the problem is over, because the user may not look at the page for a long time.
  useEffect(() => (message === undefined ? undefined : showMessage(message)), [message]);

  const notify = useEffectEvent((key: TextKey) => {
    if (!document.hidden || scheduleNotificationPermission() !== 'granted') return undefined;
    const title = t(
      isPaused(useRecorderStore.getState()) ? 'microphone.paused' : 'record.dockRecording',
    );
    const notification = showNotification(title, { body: t(key) });
    return () => notification?.close();
  });
  useEffect(() => (missing === undefined ? undefined : notify(missing)), [missing]);

  const finishError = useRecorderStore((recorder) => recorder.finishError);
  const showFinishError = useEffectEvent((message: string) => {
    const { items } = useRecordingUploadRecoveryNotices.getState();
    const isOnCard = hasRecoveryCard && isOnRecoveryCard(message, items, navigator.onLine);
    if (!isOnCard) report(undefined, { message });
    clearFinishError();
  });
  useEffect(() => {
    if (finishError) showFinishError(finishError);
  }, [finishError]);
}
