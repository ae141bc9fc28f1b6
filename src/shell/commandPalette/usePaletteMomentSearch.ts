import { abortableDelay } from '#base/abortable.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment } from '#models/moments/moment.ts';
import { type Loaded, useLoaded } from '#ui/status/useLoaded.ts';

const pauseMs = 250;

/** Searches for moments on the service, once the user stops typing. */
export const usePaletteMomentSearch = (query: string): Loaded<Moment[]> =>
  useLoaded(query || undefined, async (signal) => {
    await abortableDelay(pauseMs, signal);
    return (await momentsApi.listMoments({ query, limit: 8 })).moments;
  });
