import { preparedRecorder, prepareRecorder } from '#features/recorderState/actions.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import type { ProjectReference } from './records.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';
import { mirrorWorkspaceRecording } from './workspaceRecording.ts';

let presses = 0;

/** Starts a recording for a project, for a thread of the assistant, or for neither. */
export async function startWorkspaceRecording(
  project?: ProjectReference,
  { threadKey, askedAt = Date.now() }: { threadKey?: string; askedAt?: number } = {},
): Promise<void> {
  const isSameSession = sessionGuard();
  const press = (presses += 1);
  // If this fails, `startRecording` shows the error.
  if (!preparedRecorder()) await prepareRecorder().catch(() => {});
  // If the user has pressed another button while the recorder loaded, only the last press counts.
  if (press !== presses || !isSameSession()) return;
  const { startRecording, setConferenceTarget, ...recorder } = useRecorderStore.getState();
  const next = useWorkspaceMeetingStore.getState();
  // Ignore a second press while the microphone opens. It would replace the project and the thread of the first press.
  if (isRecordingUnderWay(recorder) || next.nextProject || next.nextThreadKey) return;
  // A recording for a thread must not reach the audience of a conference session that the user chose earlier.
  if (threadKey !== undefined) setConferenceTarget(undefined);
  // This function gives the new recording its project and thread. `FrameCompanions` normally calls it, but may still be
  // loading.
  mirrorWorkspaceRecording();
  useWorkspaceMeetingStore.setState({ nextProject: project, nextThreadKey: threadKey });
  try {
    await startRecording({ startNew: project !== undefined, askedAt });
  } finally {
    // Clear these values if the recording has failed, so that the next recording doesn't use them.
    const { nextProject, nextThreadKey } = useWorkspaceMeetingStore.getState();
    if (isSameSession())
      useWorkspaceMeetingStore.setState({
        nextProject: nextProject === project ? undefined : nextProject,
        nextThreadKey: nextThreadKey === threadKey ? undefined : nextThreadKey,
      });
  }
}
