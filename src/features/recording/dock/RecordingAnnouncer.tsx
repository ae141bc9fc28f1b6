import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { hearingStatus, recordingStatus } from '#features/recorderState/recordingStatus.ts';
import { useConnectionLoss } from '#features/recorderState/useConnectionLoss.ts';
import { useTranslation } from '#i18n/texts.ts';

/**
 * Tells screen readers how the recording is doing. It stands there before there is anything to say: of what arrives
 * together with its region, some say nothing.
 */
export function RecordingAnnouncer() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) =>
    isRecording(recorder) ? recordingStatus(recorder).labelKey : undefined,
  );
  const hearing = useRecorderStore((recorder) => hearingStatus(recorder).labelKey);
  const loss = useConnectionLoss();
  const isReconnecting = status === 'record.transcribeReconnecting';
  const told = isReconnecting ? (loss ?? hearing) : status;
  return <output className="sr-only">{told && t(told)}</output>;
}
