import { isConferencePath } from '#features/conference/navigation.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useCurrentPath } from '#routing/navigation.ts';

/**
 * Whether the frame has room for the card of a recording that waits on this device. It can wait for the one that runs:
 * the card would lie over the button that ends this one.
 */
export function useHasRecoveryCard(): boolean {
  const onConferencePage = isConferencePath(useCurrentPath());
  const isRecording = useRecorderStore(isRecordingUnderWay);
  return !onConferencePage && !isRecording;
}
