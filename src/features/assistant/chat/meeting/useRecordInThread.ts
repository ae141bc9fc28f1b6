import { useNavigate } from 'react-router';
import { entryOf } from '#base/entryOf.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { recordingHostKind } from '#features/microphone/devices/recordingHost.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { startWorkspaceRecording } from '#features/projects/startWorkspaceRecording.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isRecordingGuideSeen } from '#features/recording/guide/guideSeen.ts';
import { startRecordingState } from '#routing/intents.ts';
import { appRoutes } from '#routing/paths.ts';

/** Returns the project if the user may record for its members. */
function useProjectToRecordIn(projectId = ''): ProjectReference | undefined {
  const project = useProjectStore(({ projects }) => entryOf(projects, projectId));
  return project && canEditProject(project.role)
    ? { id: project.project_id, name: project.name }
    : undefined;
}

/**
 * Returns a function that starts a recording and attaches it to the thread, and the project that the recording will
 * belong to.
 */
export function useRecordInThread(threadKey: string, projectId?: string) {
  const navigate = useNavigate();
  const userId = useAuthStore(({ user }) => user?.id);
  const capturing = useRecorderStore(isRecordingUnderWay);
  const project = useProjectToRecordIn(projectId);

  async function record(): Promise<void> {
    if (capturing) return;
    const isReady =
      userId !== undefined && recordingHostKind() !== 'android' && isRecordingGuideSeen(userId);
    if (!isReady) {
      // The record page guides the user through the missing steps.
      const query = project ? `?project=${encodeURIComponent(project.id)}` : '';
      await navigate(appRoutes.record + query, { state: startRecordingState() });
      return;
    }
    useRecorderStore.getState().clearError();
    await startWorkspaceRecording(project, { threadKey });
  }
  return { capturing, project, record };
}
