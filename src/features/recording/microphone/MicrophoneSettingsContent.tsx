import '#base/unbuilt.ts';

/** Chooses and tests the microphone of the next recordings. */
export const MicrophoneSettingsContent = (): null => null;
