import type { ConferenceSessionRecord } from '#records/conferences/session.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useProgramme } from '../useProgramme.ts';
import type { ConferenceScheduleModel } from './scheduleModel.ts';

const noSessions: ConferenceSessionRecord[] = [];

/** In milliseconds. Whoever follows a session looks at the others now and then. */
const refreshInterval = 30_000;

/** The programme beside a session, part by part. */
export function useConferenceSchedule(slug: string): ConferenceScheduleModel {
  const { value, loading, error, reload, more, loadMore } = useProgramme(slug, refreshInterval);
  const failure = more.error ?? error;
  return {
    sessions: value?.items ?? noSessions,
    loading: loading || more.loading,
    error: failure === undefined ? '' : errorMessage(failure),
    errorCause: failure,
    hasMore: Boolean(value?.next_page_token),
    loadMore: () => void loadMore(),
    retry: () => void (value ? loadMore() : reload()),
  };
}
