import { createListeners } from '#base/listeners.ts';
import type { GrowthHome } from './home.ts';

const listeners = createListeners<[home: GrowthHome]>();

/** Calls the listener each time the user has earned points, with the new state in the growth program. */
export const onGrowthNews = listeners.add;

export const announceGrowthNews = listeners.tell;
