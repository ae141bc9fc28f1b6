import '#base/unbuilt.ts';
import { useParams } from 'react-router';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';
import { useProfileStore } from './profileStore.ts';

export default function ChatThreadPage() {
  const { sessionId } = useParams();
  const thread = useProfileStore(({ sessions }) =>
    sessions.find(({ remoteSessionId }) => remoteSessionId === sessionId),
  );
  return <NotBuiltPage name={sessionId && thread?.title} />;
}
