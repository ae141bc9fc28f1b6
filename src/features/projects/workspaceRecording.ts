import { randomUuid } from '#base/random.ts';
import type { RecorderState } from '#features/recorder/state.ts';
import { useWorkspaceMeetingStore, type WorkspaceRecording } from './workspaceMeetingStore.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useRecordingLinks } from './recordingLinks.ts';

const phaseOf = (recorder: RecorderState): WorkspaceRecording['phase'] => {
  if (!isRecordingUnderWay(recorder)) return 'ended';
  if (!recorder.recording) return recorder.starting ? 'starting' : 'live';
  return recorder.paused ? 'paused' : 'live';
};

/** What the workspace shows of the recorder. */
const seenOf = (recorder: RecorderState) => ({
  momentId: recorder.activeMomentId ?? recorder.lastSavedMomentId,
  elapsed: recorder.elapsed,
  phase: phaseOf(recorder),
  segments: recorder.segments,
  partial: recorder.partialSegment,
});

function begin(recorder: RecorderState): void {
  const { recordings, bindings, bindNext, projectIntent } = useWorkspaceMeetingStore.getState();
  const key = randomUuid();
  const project = recorder.conferenceTarget ? undefined : projectIntent;
  const recording = { key, startedAt: Date.now(), project, ...seenOf(recorder) };
  useWorkspaceMeetingStore.setState({
    currentKey: key,
    recordings: { ...recordings, [key]: recording },
    bindings: bindNext ? { ...bindings, [bindNext]: { kind: 'recording', key } } : bindings,
    bindNext: undefined,
    projectIntent: undefined,
  });
}

/** The moment may be made long after the end, when there was no network before. */
function follow(recorder: RecorderState): void {
  const { currentKey, recordings } = useWorkspaceMeetingStore.getState();
  const current = currentKey === undefined ? undefined : recordings[currentKey];
  if (!current) return;
  const { momentId = current.momentId, phase, ...heard } = seenOf(recorder);
  // What was heard stays after the recorder has forgotten it.
  const next = { ...current, ...(phase !== 'ended' && heard), momentId, phase };
  const names = Object.keys(next) as (keyof WorkspaceRecording)[];
  if (names.every((name) => next[name] === current[name])) return;
  useWorkspaceMeetingStore.setState({ recordings: { ...recordings, [current.key]: next } });
  if (next.project && momentId !== undefined && momentId !== current.momentId)
    useRecordingLinks.getState().add({ project: next.project, momentId });
}

/** Forgets the recordings that no thread talks about any more. */
function forgetUnused(): void {
  const { currentKey, recordings, bindings, pending } = useWorkspaceMeetingStore.getState();
  const references = [...Object.values(bindings), ...(pending ? [pending.meeting] : [])];
  const used = new Set(references.map((each) => (each.kind === 'recording' ? each.key : '')));
  const kept = Object.entries(recordings).filter(([key]) => key === currentKey || used.has(key));
  if (kept.length < Object.keys(recordings).length)
    useWorkspaceMeetingStore.setState({ recordings: Object.fromEntries(kept) });
}

/** Shows the running recording in the workspace, and files it in its project. */
export function mirrorWorkspaceRecording(userId: number): () => void {
  const { start, retry } = useRecordingLinks.getState();
  start(userId);
  window.addEventListener('online', retry);
  const recorder = useRecorderStore.getState();
  const { currentKey } = useWorkspaceMeetingStore.getState();
  if (isRecordingUnderWay(recorder) && currentKey === undefined) begin(recorder);
  const stops = [
    useRecorderStore.subscribe((now, before) => {
      if (isRecordingUnderWay(now) && !isRecordingUnderWay(before)) begin(now);
      else follow(now);
    }),
    useWorkspaceMeetingStore.subscribe(forgetUnused),
    () => window.removeEventListener('online', retry),
  ];
  return () => stops.forEach((stop) => stop());
}
