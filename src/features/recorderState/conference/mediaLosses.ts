import { createListeners } from '#base/listeners.ts';

/** Told whenever the way on which pictures and sound reach an audience breaks: nobody may be waiting there any more. */
export const mediaLosses = createListeners();
