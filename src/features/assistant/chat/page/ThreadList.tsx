import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { routineSessionIds, useAssistantStore } from '../../settings/assistantStore.ts';
import { ChatSessionList } from '../threads/ChatSessionList.tsx';
import { useProfileStore } from '../profileStore.ts';
import { sessionsOfProject, visibleSessions } from '../threads/sessionLists.ts';
import { beginThread } from './beginThread.ts';

interface ThreadListProps {
  /** Absent for personal threads. */
  projectId?: string;
  /** The list stands beside the thread, and has a button for a new one. */
  beside?: boolean;
  onChosen?: () => void;
}

/** The threads among which the page can choose. */
export function ThreadList({ projectId, beside = false, onChosen }: ThreadListProps) {
  const sessions = useProfileStore(
    useShallow((state) => sessionsOfProject(visibleSessions(state), projectId)),
  );
  const activeKey = useProfileStore((state) => state.activeKey);
  const loadError = useProfileStore((state) => state.sessionsError);
  const routines = useAssistantStore((assistant) => assistant.routines);
  const { switchSession, deleteSession, loadSessions } = useProfileStore.getState();
  return (
    <ChatSessionList
      sessions={sessions}
      activeKey={activeKey}
      routineSessionIds={useMemo(() => routineSessionIds(routines), [routines])}
      loadError={loadError}
      onRetry={loadSessions}
      onNew={beside ? () => beginThread(projectId) : undefined}
      onSwitch={(key) => {
        switchSession(key);
        onChosen?.();
      }}
      onDelete={deleteSession}
    />
  );
}
