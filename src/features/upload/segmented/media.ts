import type { loadRecordingUploadRecoverySource } from '../recovery/source.ts';

const missing = async (): Promise<never> => {
  throw new Error('Not there yet');
};

/** The local ids of what still waits to be sent of a managed recording. */
export const pendingSegmentedRecordingRecoveries: (
  ownerId: number,
  recordingId: string,
) => Promise<string[]> = missing;

/** The copy that a moment can play while the service has none. */
export const loadSegmentedRecordingPlayback: (
  ownerId: number,
  momentId: number,
) => ReturnType<typeof loadRecordingUploadRecoverySource> = missing;

/** Whether this device holds any audio of a managed recording. */
export const hasRecoverableSegmentedRecordingMedia: (
  ownerId: number,
  recordingId: string,
) => Promise<boolean> = missing;
