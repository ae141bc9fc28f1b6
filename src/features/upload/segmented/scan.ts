const missing = async (): Promise<never> => {
  throw new Error('Not there yet');
};

/** Takes up what pages that are gone have recorded. */
export const activateSegmentedRecordingRecoveries: (ownerId: number) => Promise<void> = missing;

/** The same for one recording of a conference. */
export const activateConferenceSegmentedRecordingRecovery: (
  ownerId: number,
  conference: { momentId?: number; idempotencyKey: string },
) => Promise<void> = missing;
