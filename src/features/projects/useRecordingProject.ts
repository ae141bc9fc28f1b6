import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { isProjectGone } from './failures.ts';
import { useProjectStore } from './projectStore.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import type { ProjectReference } from './records.ts';
import { useProjectNames } from './useProjectNames.ts';
import { currentRecording, useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** Returns the project of the current recording. Reloads the project, because other members may rename or delete it. */
export function useRecordingProject(): ProjectReference | undefined {
  const nameOf = useProjectNames();
  const project = useWorkspaceMeetingStore((meetings) => currentRecording(meetings)?.project);
  async function checkProject(shown: ProjectReference): Promise<void> {
    try {
      await useProjectStore.getState().fetchProject(shown.id);
    } catch (failure) {
      if (!isProjectGone(failure)) return;
      const recording = currentRecording();
      useWorkspaceMeetingStore.getState().leaveProject(shown.id);
      // Inform the user, who still expects the recording to be in the project. Another recording may have begun during
      // the request.
      if (recording?.project?.id === shown.id && recording.momentId !== undefined)
        useRecordingLinkFailures
          .getState()
          .showRemoval({ project: shown, momentId: recording.momentId });
    }
  }
  const shown = project && { ...project, name: nameOf(project) };
  const { reload } = useLoaded(project?.id, () => checkProject(shown!));
  useRevalidation(async () => shown && reload(), { eachMinute: true });
  return shown;
}
