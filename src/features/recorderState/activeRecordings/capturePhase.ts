import type { ActiveRecordingState } from '#schema/readers/recordingState.ts';

/** Returns whether the device is recording sound or has paused, or undefined if the recording has ended. */
export function capturePhase(
  state: ActiveRecordingState['state'] | undefined,
): 'recording' | 'paused' | undefined {
  switch (state) {
    case 'active':
    case 'resuming':
      return 'recording';
    case 'pausing':
    case 'paused':
      return 'paused';
    default:
      return undefined;
  }
}
