import {
  RecordingLevelBars,
  type RecordingLevelBarsProps,
} from '#features/microphone/levels/RecordingLevelBars.tsx';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

/**
 * Shows the sound levels of the running recording, or the given ones. As a component of its own, only the bars render
 * for a new level.
 */
export function RecorderLevelBars({ levels, ...bars }: Partial<RecordingLevelBarsProps>) {
  const recordedLevels = useRecorderStore((recorder) => recorder.waveformLevels);
  return <RecordingLevelBars levels={levels ?? recordedLevels} {...bars} />;
}
