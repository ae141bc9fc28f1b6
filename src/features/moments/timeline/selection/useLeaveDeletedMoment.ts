import { useNavigate } from 'react-router';
import { useLatestLocation } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';

/** Leaves the page of a moment that has been deleted, and closes it beside the timeline. */
export function useLeaveDeletedMoment(): (momentId: number) => void {
  const navigate = useNavigate();
  const here = useLatestLocation();
  return (momentId) => {
    const { pathname, search, hash, state } = here.current;
    const query = new URLSearchParams(search);
    if (pathname === appRoutes.moment(momentId))
      void navigate(appRoutes.timeline, { replace: true });
    else if (pathname === appRoutes.timeline && query.get('id') === String(momentId)) {
      query.delete('id');
      void navigate({ pathname, search: query.toString(), hash }, { replace: true, state });
    }
  };
}
