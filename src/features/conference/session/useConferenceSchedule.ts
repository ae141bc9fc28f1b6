import { conferenceApi } from '#records/conferences/api.ts';
import type { ConferenceSessionRecord } from '#records/conferences/session.ts';
import type { CursorPage } from '#transport/calls/pages.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import type { ConferenceScheduleModel } from './scheduleModel.ts';

const noSessions: ConferenceSessionRecord[] = [];

/** The programme of a conference, part by part. */
export function useConferenceSchedule(slug: string): ConferenceScheduleModel {
  const { value, loading, error, reload, more, loadMore } = useLoadedList(
    slug,
    (known?: CursorPage<ConferenceSessionRecord>) =>
      conferenceApi.listConferenceSessions(slug, {
        limit: 50,
        page_token: known?.next_page_token,
      }),
    ({ session_id }) => session_id,
  );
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
