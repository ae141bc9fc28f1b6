import '#base/unbuilt.ts';

/** Asks the user to allow what a recording needs and lacks. */
export const RecordingPermissionPrompt = (): null => null;
