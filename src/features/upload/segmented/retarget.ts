import type { FallbackMoment } from '../recovery/records.ts';

const missing = async (): Promise<never> => {
  throw new Error('Not there yet');
};

/** The service no longer knows the managed recording: its audio goes on alone. */
export const detachSegmentedRecordingFromMissingContinuity: (
  ownerId: number,
  recordingId: string,
) => Promise<void> = missing;

/** The moment of the managed recording was deleted: its audio becomes another one, if the user agrees. */
export const retargetSegmentedRecordingFromDeletedMoment: (
  ownerId: number,
  recordingId: string,
  deletedMomentId: number,
  moment: Omit<FallbackMoment, 'idempotencyKey'>,
) => Promise<boolean> = missing;
