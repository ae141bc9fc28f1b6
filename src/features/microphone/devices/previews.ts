import { createListeners } from '#base/listeners.ts';

const previews = createListeners();

/** For whoever holds a microphone only to show it: the listener lets go of it. Returns its removal. */
export const onReleaseMicrophonePreviews = previews.add;

/** Frees the microphone before a capture opens it. */
export const releaseMicrophonePreviews = previews.tell;
