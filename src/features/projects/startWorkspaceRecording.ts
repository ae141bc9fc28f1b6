import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';
import { mirrorWorkspaceRecording } from './workspaceRecording.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { preparedRecorder, prepareRecorder } from '#features/recorderState/actions.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import type { ProjectReference } from './records.ts';

let presses = 0;

/** Starts a recording that belongs to a project, to a thread of the assistant, or to nothing. */
export async function startWorkspaceRecording(
  project?: ProjectReference,
  { threadKey, askedAt = Date.now() }: { threadKey?: string; askedAt?: number } = {},
): Promise<void> {
  const isSameSession = sessionGuard();
  const press = (presses += 1);
  // `startRecording` tells of a failure.
  if (!preparedRecorder()) await prepareRecorder().catch(() => {});
  // Whoever has pressed for something else meanwhile wants that.
  if (press !== presses || !isSameSession()) return;
  const { startRecording, setConferenceTarget, ...recorder } = useRecorderStore.getState();
  const next = useWorkspaceMeetingStore.getState();
  // While the microphone opens, what the first press has asked for waits there.
  if (isRecordingUnderWay(recorder) || next.projectIntent || next.bindNext) return;
  // The audience of a session that was chosen earlier must not read it.
  if (threadKey !== undefined) setConferenceTarget(undefined);
  // The page that follows recordings may still be loading.
  mirrorWorkspaceRecording();
  useWorkspaceMeetingStore.setState({ projectIntent: project, bindNext: threadKey });
  try {
    await startRecording({ startNew: project !== undefined, askedAt });
  } finally {
    // A recording that did start has taken them already; one that begins elsewhere must not find them.
    const { projectIntent, bindNext } = useWorkspaceMeetingStore.getState();
    if (isSameSession())
      useWorkspaceMeetingStore.setState({
        projectIntent: projectIntent === project ? undefined : projectIntent,
        bindNext: bindNext === threadKey ? undefined : bindNext,
      });
  }
}
