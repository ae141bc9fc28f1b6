import { useMemo } from 'react';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useConferenceSessions } from '../useConferenceSessions.ts';
import type { ConferenceScheduleModel } from './scheduleModel.ts';

/** Whoever follows a session looks at the others now and then. */
const refreshIntervalMs = 60_000;

/** The programme beside a session, part by part. It stays the very same until something changes in it. */
export function useConferenceSchedule(slug: string): ConferenceScheduleModel {
  const programme = useConferenceSessions(slug, refreshIntervalMs);
  const latest = useLatest(programme);
  const { value, more, isGone } = programme;
  const failure = more.error ?? programme.error;
  const loading = programme.loading || more.loading;
  return useMemo(() => {
    const loadMore = () => void latest.current.loadMore();
    return {
      sessions: value?.items ?? [],
      venues: value?.venues ?? [],
      loading,
      isGone,
      error: failure === undefined ? '' : errorMessage(failure),
      errorCause: failure,
      hasMore: Boolean(value?.next_page_token),
      loadMore,
      retry: () => (latest.current.value ? loadMore() : void latest.current.reload()),
    };
  }, [latest, value, loading, isGone, failure]);
}
