import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { soundStatus, recordingStatus } from '#features/recorderState/recordingStatus.ts';
import { useConnectionLoss } from '#features/recorderState/useConnectionLoss.ts';
import { useTranslation } from '#i18n/texts.ts';

/**
 * Announces the state of the recording to screen readers. Keep the empty element on the page, because some screen
 * readers ignore a new live region.
 */
export function RecordingAnnouncer() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) =>
    isRecording(recorder) ? recordingStatus(recorder).labelKey : undefined,
  );
  const sound = useRecorderStore((recorder) => soundStatus(recorder).labelKey);
  const loss = useConnectionLoss();
  const isReconnecting = status === 'record.transcribeReconnecting';
  const announced = isReconnecting ? (loss ?? sound) : status;
  return <output className="sr-only">{announced && t(announced)}</output>;
}
