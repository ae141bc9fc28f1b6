import { createListeners } from '#base/listeners.ts';

const previews = createListeners();

/**
 * Adds a listener that must close its microphone when a recording needs one. Used where the user tries out a
 * microphone. Returns a function that removes the listener.
 */
export const onReleaseMicrophonePreviews = previews.add;

/** Closes the microphones of all previews, before a recording opens its own. */
export const releaseMicrophonePreviews = previews.tell;
