import { useEffect, useEffectEvent } from 'react';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { type ToastAction, useToast } from '#ui/toast/useToast.ts';
import { isPaused, isRecordingUnderWay } from '#features/recorder/phase.ts';
import { recordingStatus } from '#features/recorder/recordingStatus.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useRecordingUploadRecoveryNotices } from '#features/upload/record/notices.ts';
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
 * Tells in toasts why a recording has paused by itself, how the last one ended, and why the next one did not begin, wherever
 * the user is by then.
 */
export function useRecorderMessages(hasRecoveryCard: boolean): void {
  const { t } = useTranslation();
  const { openSettings } = useMicrophoneSettings();
  const report = useErrorToast();
  const showToast = useToast();
  const finishError = useRecorderStore((recorder) => recorder.finishError);
  const { clearError, clearFinishError } = useRecorderStore.getState();
  const error = useRecorderStore((recorder) =>
    isRecordingUnderWay(recorder) || recorder.permissionIssue ? undefined : recorder.error,
  );

  /** What the user can do about the failure at once. */
  function wayOut(message: string): ToastAction | undefined {
    return message === t('errors.micBusy')
      ? { label: t('microphone.choose'), onClick: openSettings }
      : undefined;
  }

  useSavedMessage(hasRecoveryCard);
  const path = useCurrentPath();
  const unopenedId = useUnopenedRecording(({ momentId }) => momentId);
  const isOpened = unopenedId !== undefined && path === appRoutes.moment(unopenedId);
  useEffect(() => {
    if (isOpened) useUnopenedRecording.getState().forget();
  }, [isOpened]);

  const isWide = useTabletOrWider();
  const isLive = useRecorderStore((recorder) => isLiveSessionVisible(recorder, true));
  // On a phone it would cover the live view, which says so itself.
  const isSaid = !isWide && path === appRoutes.record && isLive;
  const pause = useRecorderStore((recorder) =>
    isPaused(recorder) && recorder.pauseReason !== undefined
      ? recordingStatus(recorder).labelKey
      : undefined,
  );
  const tellPause = useEffectEvent((key: TextKey) =>
    showToast(t(key), 'warning', { persistent: true }),
  );
  const toldPause = isSaid ? undefined : pause;
  // Whoever talks on would lose what they say, and may come back to this page much later.
  useEffect(() => (toldPause === undefined ? undefined : tellPause(toldPause)), [toldPause]);

  const notifyOfPause = useEffectEvent((key: TextKey) => {
    if (!document.hidden || scheduleNotificationPermission() !== 'granted') return undefined;
    const notification = showNotification(t('microphone.paused'), { body: t(key) });
    return () => notification?.close();
  });
  useEffect(() => (pause === undefined ? undefined : notifyOfPause(pause)), [pause]);

  const tellError = useEffectEvent((message: string) => {
    report(undefined, { message, action: wayOut(message) });
    clearError();
  });
  useEffect(() => {
    if (error) tellError(error);
  }, [error]);

  const tellFinishError = useEffectEvent((message: string) => {
    const { items } = useRecordingUploadRecoveryNotices.getState();
    const isOnCard = hasRecoveryCard && isOnRecoveryCard(message, items, navigator.onLine);
    if (!isOnCard) report(undefined, { message });
    clearFinishError();
  });
  useEffect(() => {
    if (finishError) tellFinishError(finishError);
  }, [finishError]);
}
