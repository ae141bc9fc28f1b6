import { Navigate, useLocation, useParams } from 'react-router';
import { appRoutes } from '#routing/paths.ts';

/** Redirects the URL of a session's editor to the page of its conference, with the editor open. */
export default function ConferenceSessionEditPage() {
  const { slug = '', sessionId = '' } = useParams();
  const { search, state } = useLocation();
  const query = new URLSearchParams(search);
  query.set('dialog', 'session');
  query.set('target', sessionId);
  return (
    <Navigate
      to={{ pathname: appRoutes.conferenceManage(slug), search: `?${query}` }}
      state={state}
      replace
    />
  );
}
