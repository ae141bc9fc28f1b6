/*
 * Fills the transcript area before there are words, with a level meter as the glyph and a title
 * that tells whether transcription is still connecting, listening or paused.
 */
import { RecordingLevelMeter } from '#features/recorder/levels/RecordingLevelMeter.tsx';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { LiveEmptyState } from '../panes/LiveEmptyState.tsx';

/**
 * Subscribes to the levels by itself, so that their frequent changes render the meter and not the
 * texts around it.
 */
function Level() {
  const levels = useRecorderStore((recorder) => recorder.waveformLevels);
  const paused = useRecorderStore((recorder) => recorder.paused);
  return <RecordingLevelMeter levels={levels} paused={paused} bars={5} />;
}

/** Shows before the first words that somebody listens. */
export function Listening() {
  const { t } = useTranslation();
  const isConnecting = useRecorderStore(
    ({ transcribeStatus }) => transcribeStatus === 'idle' || transcribeStatus === 'connecting',
  );
  // Checked before the connection status, so a pause during connecting reads as paused, without
  // the listening hint.
  const paused = useRecorderStore((recorder) => recorder.paused);
  if (paused) return <LiveEmptyState glyph={<Level />} title={t('microphone.paused')} />;
  return (
    <LiveEmptyState
      glyph={<Level />}
      title={t(isConnecting ? 'record.statusConnecting' : 'ui2.live.listening')}
      hint={t('ui2.live.listeningHint')}
    />
  );
}
