import { randomUuid } from '#base/random.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import {
  currentRecording,
  recordingOf,
  useWorkspaceMeetingStore,
  type WorkspaceRecording,
} from './workspaceMeetingStore.ts';

/** Adds a recording to the workspace, with the project and the thread for which the user has started it. */
function beginRecording({ conferenceTarget }: RecorderState): void {
  const { recordings, meetingsByThread, nextThreadKey, nextProject } =
    useWorkspaceMeetingStore.getState();
  const key = randomUuid();
  const recording: WorkspaceRecording = {
    key,
    startedAt: Date.now(),
    elapsed: 0,
    phase: 'starting',
    segments: [],
    project: conferenceTarget ? undefined : nextProject,
  };
  useWorkspaceMeetingStore.setState({
    currentKey: key,
    recordings: { ...recordings, [key]: recording },
    meetingsByThread: nextThreadKey
      ? { ...meetingsByThread, [nextThreadKey]: { kind: 'recording', key } }
      : meetingsByThread,
    nextThreadKey: undefined,
    nextProject: undefined,
  });
}

/** Returns what a change of the recorder changes in the workspace. */
function shownChange(recorder: RecorderState): Partial<WorkspaceRecording> {
  const { phase, elapsed, segments, partialSegment: partial } = recorder;
  // While a recording starts, the recorder still has the transcript of the previous one.
  if (phase === 'starting') return { phase };
  // After the end of a recording, its transcript stays in the workspace.
  if (phase === 'idle') return { phase: 'ended' };
  return { phase: phase === 'paused' ? 'paused' : 'live', elapsed, segments, partial };
}

function updateRecording(recorder: RecorderState): void {
  const current = currentRecording();
  if (!current) return;
  const { changeRecording, forgetRecording } = useWorkspaceMeetingStore.getState();
  const momentId = recorder.activeMomentId ?? current.momentId;
  const hasFailedToStart = current.phase === 'starting' && recorder.phase === 'idle' && !momentId;
  // Without a transcript, the assistant would refuse each question in the recording's thread.
  if (hasFailedToStart) return forgetRecording(current.key);
  changeRecording(current.key, { ...shownChange(recorder), momentId });
}

/** Removes the recordings that no thread is about any more. */
function forgetUnused(): void {
  const { recordings, meetingsByThread, pending } = useWorkspaceMeetingStore.getState();
  const meetings = [...Object.values(meetingsByThread), pending?.meeting];
  const used = new Set([currentRecording(), ...meetings.map((meeting) => recordingOf(meeting))]);
  const usedRecordings = Object.entries(recordings).filter(([, recording]) => used.has(recording));
  if (usedRecordings.length < Object.keys(recordings).length)
    useWorkspaceMeetingStore.setState({ recordings: Object.fromEntries(usedRecordings) });
}

let isMirrored = false;

/** Copies the recorder's state to the workspace, now and after each change. */
export function mirrorWorkspaceRecording(): void {
  if (isMirrored) return;
  isMirrored = true;
  useRecorderStore.subscribe((recorder, before) => {
    if (isRecordingUnderWay(recorder) && !isRecordingUnderWay(before)) beginRecording(recorder);
    updateRecording(recorder);
  });
  useWorkspaceMeetingStore.subscribe(forgetUnused);
  const recorder = useRecorderStore.getState();
  if (!isRecordingUnderWay(recorder)) return;
  beginRecording(recorder);
  updateRecording(recorder);
}
