import { createListeners } from '#base/listeners.ts';

const listeners = createListeners();

/** Runs the listener whenever the service has a moment that was not made through a list of moments. */
export const onNewMoment = listeners.add;

export const announceNewMoment = listeners.tell;
