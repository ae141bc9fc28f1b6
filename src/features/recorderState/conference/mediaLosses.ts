import { createListeners } from '#base/listeners.ts';

/**
 * Listeners for the loss of the connection that sends picture and sound to the audience. The broadcast may have ended
 * then.
 */
export const mediaLosses = createListeners();
