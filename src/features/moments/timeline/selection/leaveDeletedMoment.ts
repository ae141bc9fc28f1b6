import { currentLocation, openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';

/** Closes the page of a deleted moment, or removes the moment from its place beside the timeline. */
export function leaveDeletedMoment(momentId: number): void {
  const { pathname, search, hash, state } = currentLocation();
  const query = new URLSearchParams(search);
  if (pathname === appRoutes.moment(momentId))
    void openAppPath(appRoutes.timeline, { replace: true });
  else if (pathname === appRoutes.timeline && query.get('id') === String(momentId)) {
    query.delete('id');
    void openAppPath({ pathname, search: query.toString(), hash }, { replace: true, state });
  }
}
