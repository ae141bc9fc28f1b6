import { createListeners } from '#base/listeners.ts';

const listeners = createListeners();

/** Adds a listener for new moments that the moment store doesn't know yet, for example after an upload. */
export const onNewMoment = listeners.add;

export const announceNewMoment = listeners.tell;
