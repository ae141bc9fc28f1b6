/*
 * Shows a spinner while the recording is stopping and a pause icon otherwise.
 */
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { PauseIcon } from '#ui/icons/icons.ts';

/** Says under the last line why no other follows. */
export function RecordingFooter() {
  const { t } = useTranslation();
  // Everything but stopping reads as paused, so this must be mounted just while one of the two
  // applies.
  const isStopping = useRecorderStore((recorder) => recorder.stopping);
  if (isStopping) {
    return (
      <>
        <Spinner size={14} />
        {t('record.stoppingRecording')}
      </>
    );
  }
  return (
    <>
      <PauseIcon size={14} />
      {t('microphone.paused')}
    </>
  );
}
