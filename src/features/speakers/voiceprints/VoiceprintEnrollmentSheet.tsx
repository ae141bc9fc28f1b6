import '#base/unbuilt.ts';

/** Takes the sample for a new voiceprint while one is asked for. */
export const VoiceprintEnrollmentSheet = (): null => null;
