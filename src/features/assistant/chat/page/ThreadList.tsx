import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { routineThreadIds, useAssistantStore } from '../../settings/assistantStore.ts';
import { ThreadRows } from '../threads/ThreadRows.tsx';
import { useChatStore } from '../chatStore.ts';
import { threadsOfProject, visibleThreads } from '../threads/threadLists.ts';
import type { ChatPlace } from '../place.ts';
import { useThreadChoice } from './useThreadChoice.ts';

interface ThreadListProps {
  place: ChatPlace;
  /** The list stands beside the thread, and has a button for a new one. */
  beside?: boolean;
  onChosen?: () => void;
}

/** The threads among which the page can choose. */
export function ThreadList({ place, beside = false, onChosen }: ThreadListProps) {
  const threads = useChatStore(
    useShallow((state) => threadsOfProject(visibleThreads(state), place.projectId)),
  );
  const activeKey = useChatStore((state) => state.activeKey);
  const ready = useChatStore((state) => state.threadsReady);
  const loadError = useChatStore((state) => state.threadsError);
  const routines = useAssistantStore((assistant) => assistant.routines);
  const choice = useThreadChoice(place);
  const { loadThreads } = useChatStore.getState();
  return (
    <ThreadRows
      threads={threads}
      activeKey={activeKey}
      routineThreadIds={useMemo(() => routineThreadIds(routines), [routines])}
      ready={ready}
      loadError={loadError}
      onRetry={loadThreads}
      onNew={beside ? choice.begin : undefined}
      onSwitch={(key) => {
        choice.show(key);
        onChosen?.();
      }}
      onDelete={choice.remove}
    />
  );
}
