import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { recordingStatus } from '#features/recorder/recordingStatus.ts';
import { useTranslation } from '#texts/texts.ts';
import { useLasting } from '#ui/status/useLasting.ts';

/** A weak network loses its connection for a second now and then, in milliseconds. */
const shortGap = 2500;

/**
 * Tells screen readers how the recording is doing. It stands there before there is anything to say: of what arrives
 * together with its region, some say nothing.
 */
export function RecordingAnnouncer() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) =>
    recorder.recording ? recordingStatus(recorder).labelKey : undefined,
  );
  const isLost = status === 'record.transcribeReconnecting';
  const isLongLost = useLasting(isLost, shortGap);
  const told = isLost && !isLongLost ? 'record.dockRecording' : status;
  return <output className="sr-only">{told && t(told)}</output>;
}
