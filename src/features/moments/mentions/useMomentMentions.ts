import { useMemo } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { mentionMatches } from './mentionMatches.ts';

const pauseMs = 250;

/**
 * Returns the moments to offer for a mention: known moments at once, and results of the service once the user stops
 * typing.
 */
export function useMomentMentions(shown: readonly Moment[], query?: string) {
  const { value, error, loading, reload } = useLoaded(query, async (signal) => {
    if (query) await abortableDelay(pauseMs, signal);
    return (await momentsApi.listMoments({ query: query || undefined, limit: 20 })).moments;
  });
  const matches = useMemo(() => mentionMatches(shown, query, value), [shown, query, value]);
  return { matches, loading, failed: error !== undefined && !loading, retry: reload };
}
