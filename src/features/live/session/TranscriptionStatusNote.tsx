import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { AlertIcon } from '#ui/icons/icons.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { LiveNote } from '../panes/LiveNote.tsx';

/** A weak network loses its connection for a second now and then, in milliseconds. */
const shortGap = 2500;

/** Tells why no new lines arrive although the recording goes on. */
export function TranscriptionStatusNote() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) => recorder.transcribeStatus);
  const paused = useRecorderStore((recorder) => recorder.paused);
  const isReconnecting = useLasting(status === 'reconnecting', shortGap);
  const { retryRealtimeTranscription } = useRecorderStore.getState();
  if (status === 'degraded') {
    // Who has paused is not told that the recording goes on.
    if (paused) return null;
    return (
      <LiveNote tone="warning" icon={<AlertIcon size={14} />}>
        {t('record.statusDegraded')}
      </LiveNote>
    );
  }
  if (!isReconnecting) return null;
  return (
    <LiveNote tone="warning" icon={<Spinner size={14} />}>
      {t('record.transcribeReconnecting')}
      <Button
        variant="ghost"
        size="sm"
        className="-my-1 ml-auto"
        onClick={retryRealtimeTranscription}
      >
        {t('record.transcribeReconnectNow')}
      </Button>
    </LiveNote>
  );
}
