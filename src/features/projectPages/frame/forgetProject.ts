import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';

/** For a project that the user no longer has: its threads are gone with it. */
export function forgetProject(projectId: string): void {
  useProjectStore.getState().removeProject(projectId);
  void useChatStore.getState().loadThreads();
}
