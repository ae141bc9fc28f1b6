/*
 * Turns the address into props for the chat: the path gives the project and thread, the query
 * gives the message.
 */
import { Navigate, useLocation, useParams, useSearchParams } from 'react-router';
import { legacyThreadLink } from '#routing/threadRoute.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import ProfileChatPage from './ProfileChatPage.tsx';

/** Shows the thread from the URL, or a new one. */
export default function ChatThreadPage() {
  const { projectId, threadId } = useParams();
  const [query] = useSearchParams();
  const { search } = useLocation();
  const { inWorkspace } = useFrameContext();
  // A thread id in the path takes precedence.
  const link = threadId ? undefined : legacyThreadLink(search);
  // With `replace`, “Back” does not lead to the old address again.
  if (link) return <Navigate replace to={link} />;
  return (
    <ProfileChatPage
      kind={inWorkspace ? 'thread' : 'page'}
      projectId={projectId}
      threadId={threadId}
      messageId={query.get('message')?.trim()}
    />
  );
}
