import { isConferencePath } from '#features/conference/navigation.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useCurrentPath } from '#routing/navigation.ts';

/**
 * Whether the frame may show the card for recordings that wait on this device. The card is hidden during a recording,
 * because it would cover the button that ends the recording.
 */
export function useHasRecoveryCard(): boolean {
  const onConferencePage = isConferencePath(useCurrentPath());
  const isRecording = useRecorderStore(isRecordingUnderWay);
  return !onConferencePage && !isRecording;
}
