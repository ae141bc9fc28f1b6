import { useLocation, useSearchParams } from 'react-router';
import { appRoutes } from '#routing/paths.ts';

/** What the link that led to a moment asks for. */
export function useDetailAddress() {
  const [query] = useSearchParams();
  const state = useLocation().state as { returnTo?: unknown } | null;
  const returnTo = state?.returnTo;
  const start = Number(query.get('start_ms'));
  return {
    opensTranscript: query.get('tab') === 'transcript',
    quote: query.get('quote')?.trim() ?? '',
    segmentId: query.get('segment_id')?.trim() ?? '',
    /** In milliseconds. */
    start: start > 0 && Number.isFinite(start) ? start : 0,
    /** Where the user came from, if there is a way back to it. */
    returnTo: returnTo === appRoutes.chat || returnTo === appRoutes.profile ? returnTo : undefined,
  };
}

export type DetailAddress = ReturnType<typeof useDetailAddress>;
