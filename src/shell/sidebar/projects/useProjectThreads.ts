import { useEffect, useRef } from 'react';
import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import type { ProjectNodeModel } from './projectNodes.ts';

/** Loads the threads of each project when the sidebar first shows them. */
export function useProjectThreads(nodes: ProjectNodeModel[]) {
  const requested = useRef(new Set<string>());
  const shown = nodes
    .filter(({ expanded, filesView }) => expanded && !filesView)
    .map(({ project }) => project.project_id)
    .join(' ');
  useEffect(() => {
    for (const id of shown.split(' ')) {
      if (!id || requested.current.has(id)) continue;
      requested.current.add(id);
      // If this fails, the threads are requested again when the user expands or collapses a project.
      const { loadProjectThreads } = useChatStore.getState();
      loadProjectThreads(id).catch(() => requested.current.delete(id));
    }
  }, [shown]);
}
