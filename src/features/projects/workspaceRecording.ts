import '#base/unbuilt.ts';
import { randomUuid } from '#base/random.ts';
import type { RecorderState } from '#features/recorder/state.ts';
import { useWorkspaceMeetingStore, type WorkspaceRecording } from './workspaceMeetingStore.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

const phaseOf = (recorder: RecorderState): WorkspaceRecording['phase'] => {
  if (!isRecordingUnderWay(recorder)) return 'ended';
  if (!recorder.recording) return recorder.starting ? 'starting' : 'live';
  return recorder.paused ? 'paused' : 'live';
};

/** What the workspace shows of the recorder. */
const seenOf = (recorder: RecorderState) => ({
  momentId: recorder.activeMomentId,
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

function follow(recorder: RecorderState): void {
  const { currentKey, recordings } = useWorkspaceMeetingStore.getState();
  const current = currentKey === undefined ? undefined : recordings[currentKey];
  if (!current || current.phase === 'ended') return;
  const seen = seenOf(recorder);
  const names = Object.keys(seen) as (keyof typeof seen)[];
  if (names.every((name) => seen[name] === current[name])) return;
  // What was heard stays after the recorder has forgotten it.
  const next = seen.phase === 'ended' ? { ...current, phase: seen.phase } : { ...current, ...seen };
  useWorkspaceMeetingStore.setState({ recordings: { ...recordings, [current.key]: next } });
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
export function mirrorWorkspaceRecording(_userId: number): () => void {
  const stops = [
    useRecorderStore.subscribe((recorder, before) => {
      if (isRecordingUnderWay(recorder) && !isRecordingUnderWay(before)) begin(recorder);
      else follow(recorder);
    }),
    useWorkspaceMeetingStore.subscribe(forgetUnused),
  ];
  return () => stops.forEach((stop) => stop());
}
