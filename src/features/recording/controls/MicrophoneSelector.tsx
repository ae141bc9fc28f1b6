import '#base/unbuilt.ts';

/** The chooser while a microphone is asked for, the settings while they are open. */
export const MicrophoneDialog = (): null => null;
