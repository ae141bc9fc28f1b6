import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { currentUserId } from '#transport/session/currentUser.ts';

/**
 * Removes a project from the client's state after the user has left the project or the project was deleted. A running
 * recording no longer belongs to this project.
 */
export function forgetProject(projectId: string): void {
  const userId = currentUserId();
  if (userId !== undefined) recordingProjects(userId).forgetProject(projectId);
  useWorkspaceMeetingStore.getState().leaveProject(projectId);
  useProjectStore.getState().removeProject(projectId);
  const { leaveProject, loadThreads } = useChatStore.getState();
  // Loading the threads moves the drafts of deleted threads to a new thread of the project. Only then can
  // `leaveProject` move all drafts out of the project.
  void loadThreads().then(() => leaveProject(projectId));
}
