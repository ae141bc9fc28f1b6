import '#base/unbuilt.ts';

/** Settles the recordings that this device still holds for the user. */
export const startRecordingContinuityRecovery =
  (_userId: number): (() => void) =>
  () =>
    undefined;
