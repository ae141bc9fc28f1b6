import { Navigate, useLocation, useParams, useSearchParams } from 'react-router';
import { legacySessionLink } from '#routing/threadRoute.ts';
import { useSurroundings } from '#ui/page/surroundings.ts';
import ProfileChatPage from './ProfileChatPage.tsx';

/** The page of a thread, or of a new one. */
export default function ChatThreadPage() {
  const { projectId, sessionId } = useParams();
  const [query] = useSearchParams();
  const { search } = useLocation();
  const { inWorkspace } = useSurroundings();
  const link = sessionId ? undefined : legacySessionLink(search);
  if (link) return <Navigate replace to={link} />;
  return (
    <ProfileChatPage
      kind={inWorkspace ? 'thread' : 'page'}
      projectId={projectId}
      sessionId={sessionId}
      messageId={query.get('message')?.trim()}
    />
  );
}
