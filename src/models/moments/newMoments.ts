import { createListeners } from '#base/listeners.ts';

const listeners = createListeners();

/**
 * Adds a listener that runs when the service has a new moment that the moment store doesn't know, for example after an
 * upload.
 */
export const onNewMoment = listeners.add;

export const announceNewMoment = listeners.tell;
