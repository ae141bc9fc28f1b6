import { createListeners } from '#base/listeners.ts';

const previews = createListeners();

/**
 * Adds a listener that closes the microphone of a preview before a recording starts. Returns a function that removes
 * the listener.
 */
export const onReleaseMicrophonePreviews = previews.add;

/** Closes the microphones of all previews, before a recording opens its own. */
export const releaseMicrophonePreviews = previews.tell;
