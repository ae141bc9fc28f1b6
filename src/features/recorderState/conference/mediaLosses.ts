import { createListeners } from '#base/listeners.ts';

/**
 * Listeners that are called when the connection that sends picture and sound to the audience is lost, for example
 * because the broadcast has ended.
 */
export const mediaLosses = createListeners();
