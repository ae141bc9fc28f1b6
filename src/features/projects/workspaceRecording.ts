import { randomUuid } from '#base/random.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { Phase, RecorderState } from '#features/recorderState/state.ts';
import { useWorkspaceMeetingStore, type WorkspaceRecording } from './workspaceMeetingStore.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';

const noWords: LiveTranscriptSegment[] = [];

const shownPhases: Record<Phase, WorkspaceRecording['phase']> = {
  idle: 'ended',
  starting: 'starting',
  recording: 'live',
  paused: 'paused',
  stopping: 'live',
};

/**
 * Returns the part of the recorder's state that the workspace shows. While a recording starts, the recorder still has
 * the previous transcript, so leave it out.
 */
const shownStateOf = (recorder: RecorderState) => ({
  momentId: recorder.activeMomentId,
  phase: shownPhases[recorder.phase],
  elapsed: recorder.phase === 'starting' ? 0 : recorder.elapsed,
  segments: recorder.phase === 'starting' ? noWords : recorder.segments,
  partial: recorder.phase === 'starting' ? undefined : recorder.partialSegment,
});

function begin(recorder: RecorderState): void {
  const { recordings, bindings, bindNext, projectIntent } = useWorkspaceMeetingStore.getState();
  const key = randomUuid();
  const project = recorder.conferenceTarget ? undefined : projectIntent;
  const recording = { key, startedAt: Date.now(), project, ...shownStateOf(recorder) };
  useWorkspaceMeetingStore.setState({
    currentKey: key,
    recordings: { ...recordings, [key]: recording },
    bindings: bindNext ? { ...bindings, [bindNext]: { kind: 'recording', key } } : bindings,
    bindNext: undefined,
    projectIntent: undefined,
  });
}

/**
 * Returns the recording with the recorder's current state. After the end of a recording, its transcript stays
 * unchanged.
 */
function next(current: WorkspaceRecording, recorder: RecorderState): WorkspaceRecording {
  const state = shownStateOf(recorder);
  const momentId = state.momentId ?? current.momentId;
  return state.phase === 'ended'
    ? { ...current, phase: state.phase, momentId }
    : { ...current, ...state, momentId };
}

/** Changes a recording in the workspace. Without a key, changes the current recording. */
export function changeRecording(
  change: (current: WorkspaceRecording) => WorkspaceRecording,
  key = useWorkspaceMeetingStore.getState().currentKey,
): void {
  const { recordings } = useWorkspaceMeetingStore.getState();
  const current = key === undefined ? undefined : recordings[key];
  if (!current) return;
  const changed = change(current);
  const names = Object.keys(changed) as (keyof WorkspaceRecording)[];
  if (names.every((name) => changed[name] === current[name])) return;
  useWorkspaceMeetingStore.setState({ recordings: { ...recordings, [current.key]: changed } });
}

/** Removes the recordings that no thread is about any more. */
function forgetUnused(): void {
  const { currentKey, recordings, bindings, pending } = useWorkspaceMeetingStore.getState();
  const references = [...Object.values(bindings), ...(pending ? [pending.meeting] : [])];
  const usedKeys = new Set(references.map((each) => (each.kind === 'recording' ? each.key : '')));
  const usedRecordings = Object.entries(recordings).filter(
    ([key]) => key === currentKey || usedKeys.has(key),
  );
  if (usedRecordings.length < Object.keys(recordings).length)
    useWorkspaceMeetingStore.setState({ recordings: Object.fromEntries(usedRecordings) });
}

let isMirrored = false;

/** Copies the recorder's state to the workspace, now and after each change. */
export function mirrorWorkspaceRecording(): void {
  if (isMirrored) return;
  isMirrored = true;
  const updateRecording = (recorder: RecorderState) =>
    changeRecording((current) => next(current, recorder));
  useRecorderStore.subscribe((recorder, before) => {
    if (isRecordingUnderWay(recorder) && !isRecordingUnderWay(before)) begin(recorder);
    updateRecording(recorder);
  });
  useWorkspaceMeetingStore.subscribe(forgetUnused);
  const now = useRecorderStore.getState();
  if (isRecordingUnderWay(now)) begin(now);
}
