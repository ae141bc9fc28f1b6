import { createListeners } from '#base/listeners.ts';

const listeners = createListeners();

/** Runs the listener whenever the user is told that something has earned them points. */
export const onGrowthNews = listeners.add;

export const announceGrowthNews = listeners.tell;
