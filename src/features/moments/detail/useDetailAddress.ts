import { useLocation, useSearchParams } from 'react-router';
import { appRoutes } from '#routing/paths.ts';

/** Reads from the URL which passage to show. */
export function useDetailAddress() {
  const [query] = useSearchParams();
  const state = useLocation().state as { returnTo?: unknown } | null;
  const returnTo = state?.returnTo;
  const start = Number(query.get('start_ms'));
  return {
    quote: query.get('quote')?.trim() ?? '',
    segmentId: query.get('segment_id')?.trim() ?? '',
    /** Time in the recording in milliseconds, or 0. */
    start: start > 0 && Number.isFinite(start) ? start : 0,
    /** Path of the page from which the user came, if there is a button back to that page. */
    returnTo: returnTo === appRoutes.chat || returnTo === appRoutes.profile ? returnTo : undefined,
  };
}

export type DetailAddress = ReturnType<typeof useDetailAddress>;
