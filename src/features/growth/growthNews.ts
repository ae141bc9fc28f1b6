import { createListeners } from '#base/listeners.ts';
import type { GrowthHome } from './home.ts';

const listeners = createListeners<[home: GrowthHome]>();

/** Runs the listener whenever something has earned the user points, with what the growth programme tells since. */
export const onGrowthNews = listeners.add;

export const announceGrowthNews = listeners.tell;
