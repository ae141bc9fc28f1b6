import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { routineSessionIds, useAssistantStore } from '../../settings/assistantStore.ts';
import { ChatSessionList } from '../threads/ChatSessionList.tsx';
import { useChatStore } from '../chatStore.ts';
import { sessionsOfProject, visibleSessions } from '../threads/sessionLists.ts';
import type { ChatPlace } from '../workspace.ts';
import { useThreadChoice } from './useThreadChoice.ts';

interface ThreadListProps {
  place: ChatPlace;
  /** The list stands beside the thread, and has a button for a new one. */
  beside?: boolean;
  onChosen?: () => void;
}

/** The threads among which the page can choose. */
export function ThreadList({ place, beside = false, onChosen }: ThreadListProps) {
  const sessions = useChatStore(
    useShallow((state) => sessionsOfProject(visibleSessions(state), place.projectId)),
  );
  const activeKey = useChatStore((state) => state.activeKey);
  const ready = useChatStore((state) => state.sessionsReady);
  const loadError = useChatStore((state) => state.sessionsError);
  const routines = useAssistantStore((assistant) => assistant.routines);
  const choice = useThreadChoice(place);
  const { loadSessions } = useChatStore.getState();
  return (
    <ChatSessionList
      sessions={sessions}
      activeKey={activeKey}
      routineSessionIds={useMemo(() => routineSessionIds(routines), [routines])}
      ready={ready}
      loadError={loadError}
      onRetry={loadSessions}
      onNew={beside ? choice.begin : undefined}
      onSwitch={(key) => {
        choice.show(key);
        onChosen?.();
      }}
      onDelete={choice.remove}
    />
  );
}
