import { useMemo } from 'react';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useConferenceSessions } from '../useConferenceSessions.ts';
import type { ConferenceScheduleModel } from './scheduleModel.ts';

/** Refresh interval of the programme beside a session. */
const refreshIntervalMs = 60_000;

/**
 * Returns the programme beside a session. The returned object changes only with its content, to avoid needless renders.
 */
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
