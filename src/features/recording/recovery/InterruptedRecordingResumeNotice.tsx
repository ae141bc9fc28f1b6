import '#base/unbuilt.ts';

/** Offers to continue or finish a recording that was cut short on this device. */
export const InterruptedRecordingResumeNotice = (): null => null;
