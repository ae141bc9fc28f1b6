/*
 * Picks at most one note about the state of live transcription from the recorder store. The order
 * of the checks is the order of importance: a degraded transcription hides a lost connection, and
 * a lost connection hides a mere delay. Just the note about the lost connection has a button,
 * which asks the store to retry at once.
 */
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useConnectionLost } from '#features/recorder/useConnectionLost.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { AlertIcon } from '#ui/icons/icons.ts';
import { LiveNote } from '../panes/LiveNote.tsx';

/** Tells why no new lines arrive, or late ones, although the recording goes on. */
export function TranscriptionStatusNote() {
  const { t } = useTranslation();
  const status = useRecorderStore((recorder) => recorder.transcribeStatus);
  const paused = useRecorderStore((recorder) => recorder.paused);
  const isBehind = useRecorderStore((recorder) => recorder.transcribeBehind);
  const isLost = useConnectionLost();
  const { retryRealtimeTranscription } = useRecorderStore.getState();
  // Returns in both cases, so a paused recording with degraded transcription shows no note at all,
  // even if the connection is lost too.
  if (status === 'degraded') {
    // Who has paused is not told that the recording goes on.
    if (paused) return null;
    return (
      <LiveNote tone="warning" icon={<AlertIcon size={14} />}>
        {t('record.statusDegraded')}
      </LiveNote>
    );
  }
  // A delay gets a note without the warning tone and without a button, since the connection still
  // exists.
  if (!isLost)
    return isBehind ? (
      <LiveNote icon={<Spinner size={14} />}>{t('record.transcribeBehind')}</LiveNote>
    ) : null;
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
