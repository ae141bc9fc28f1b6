import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { currentUserId } from '#transport/session/currentUser.ts';

/** For a project that the user no longer has: its threads are gone with it, and nothing is recorded for it any more. */
export function forgetProject(projectId: string): void {
  const userId = currentUserId();
  if (userId !== undefined) recordingProjects(userId).forgetProject(projectId);
  useWorkspaceMeetingStore.getState().leaveProject(projectId);
  useProjectStore.getState().removeProject(projectId);
  const { leaveProject, loadThreads } = useChatStore.getState();
  // What was being written in a thread that has gone waits in a new one of the project by then.
  void loadThreads().then(() => leaveProject(projectId));
}
