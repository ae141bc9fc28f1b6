import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';

/** Removes a project from the client's state after the user has left the project or the project was deleted. */
export function forgetProject(projectId: string): void {
  const userId = accessTokenUserId();
  if (userId !== undefined) recordingProjects(userId).forgetProject(projectId);
  useWorkspaceMeetingStore.getState().leaveProject(projectId);
  useProjectStore.getState().removeProject(projectId);
  void useChatStore.getState().loadThreads();
}
