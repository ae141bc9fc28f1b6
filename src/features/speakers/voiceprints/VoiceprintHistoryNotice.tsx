import '#base/unbuilt.ts';

/** Tells what a new voiceprint changed in older moments. */
export const VoiceprintHistoryNotice = (): null => null;
