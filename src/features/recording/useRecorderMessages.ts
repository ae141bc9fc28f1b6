import { useEffect, useEffectEvent, useRef } from 'react';
import { useMicrophoneSettings } from '#features/microphone/choice/useMicrophoneSettings.ts';
import { isPaused, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { missingSound } from '#features/recorderState/recordingStatus.ts';
import {
  scheduleNotificationPermission,
  showNotification,
} from '#features/schedules/reminders/notificationPermission.ts';
import { useRecordingUploadRecoveryNotices } from '#features/upload/copies/notices.ts';
import { isOnRecoveryCard } from '#features/upload/ui/queueTotals.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { isLiveSessionVisible } from './liveSessionVisibility.ts';
import { useSavedMessage } from './useSavedMessage.ts';

/** Shows why sound is missing, or why the next recording did not begin. */
function useProblemToast(): void {
  const { t } = useTranslation();
  const { openSettings } = useMicrophoneSettings();
  const showToast = useToast();
  const path = useCurrentPath();
  const isWide = useTabletOrWider();
  const isLiveVisible =
    useRecorderStore((recorder) => isLiveSessionVisible(recorder, !isWide)) &&
    path === appRoutes.record;
  const isUnderWay = useRecorderStore(isRecordingUnderWay);
  const storedError = useRecorderStore((recorder) => recorder.error);
  /** The message that the user has closed. It doesn't come back when they leave the live view. */
  const closedMessage = useRef<string>(undefined);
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
    if (message === closedMessage.current) return undefined;
    // If another application uses the microphone, the toast lets the user choose another microphone.
    const canChoose = message === t('errors.micBusy') && !isUnderWay;
    return showToast(message, error ? 'error' : 'warning', {
      persistent: true,
      action: canChoose ? { label: t('microphone.choose'), onClick: openSettings } : undefined,
      onClose() {
        closedMessage.current = message;
        const recorder = useRecorderStore.getState();
        // During a recording, the live view still shows the error.
        if (error && !isRecordingUnderWay(recorder)) recorder.clearError();
      },
    });
  });
  const message = error ?? missingMessage;
  useEffect(() => void (closedMessage.current = undefined), [storedError, missing]);
  // The toast stays until the problem is over, because the user may not look at the page for a long time.
  useEffect(() => (message === undefined ? undefined : showMessage(message)), [message]);
}

/** Shows a notification of the system if sound is missing while the page is hidden. */
function useMissingSoundNotification(): void {
  const { t } = useTranslation();
  const missing = useRecorderStore(missingSound);
  const notify = useEffectEvent((key: TextKey) => {
    if (!document.hidden || scheduleNotificationPermission() !== 'granted') return undefined;
    const title = t(
      isPaused(useRecorderStore.getState()) ? 'microphone.paused' : 'record.dockRecording',
    );
    const notification = showNotification(title, { body: t(key) });
    return () => notification?.close();
  });
  useEffect(() => (missing === undefined ? undefined : notify(missing)), [missing]);
}

/** Shows why the last recording could not be saved, unless the card with unsent recordings shows it. */
function useFinishErrorToast(hasRecoveryCard: boolean): void {
  const report = useErrorToast();
  const finishError = useRecorderStore((recorder) => recorder.finishError);
  const showFinishError = useEffectEvent((message: string) => {
    const { items } = useRecordingUploadRecoveryNotices.getState();
    const isOnCard = hasRecoveryCard && isOnRecoveryCard(message, items, navigator.onLine);
    if (!isOnCard) report(undefined, { message });
    useRecorderStore.getState().clearFinishError();
  });
  useEffect(() => {
    if (finishError) showFinishError(finishError);
  }, [finishError]);
}

/**
 * Shows toasts on every page: why sound is missing, how the last recording has ended, and why the next one did not
 * begin.
 */
export function useRecorderMessages(hasRecoveryCard: boolean): void {
  useSavedMessage({ hasRecoveryCard });
  useProblemToast();
  useMissingSoundNotification();
  useFinishErrorToast(hasRecoveryCard);
}
