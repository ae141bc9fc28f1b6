import { useRecorderStore } from '#recording/recorderStore.ts';

type Recorder = Pick<
  ReturnType<typeof useRecorderStore.getState>,
  'recording' | 'starting' | 'stopping' | 'activeMomentId'
>;

/** The moment that the recorder holds. It must not be deleted. */
export const recordingMomentId = (
  { recording, starting, stopping, activeMomentId }: Recorder = useRecorderStore.getState(),
): number | undefined => (recording || starting || stopping ? activeMomentId : undefined);
