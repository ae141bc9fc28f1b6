import { randomUuid } from '#base/random.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import type { RecorderState } from '#features/recorder/state.ts';
import { onRecordedMoment } from '#features/upload/sending/recordedMoment.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import { recordingProjects } from './recordingProjects.ts';
import type { ProjectReference } from './records.ts';
import { useWorkspaceMeetingStore, type WorkspaceRecording } from './workspaceMeetingStore.ts';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

const noWords: LiveTranscriptSegment[] = [];

const phaseOf = (recorder: RecorderState): WorkspaceRecording['phase'] => {
  if (!isRecordingUnderWay(recorder)) return 'ended';
  if (!recorder.recording) return recorder.starting ? 'starting' : 'live';
  return recorder.paused ? 'paused' : 'live';
};

/** What the workspace shows of the recorder. While a recording starts, that still shows the words of the one before. */
const seenOf = (recorder: RecorderState) => ({
  momentId: recorder.activeMomentId,
  phase: phaseOf(recorder),
  elapsed: recorder.starting ? 0 : recorder.elapsed,
  segments: recorder.starting ? noWords : recorder.segments,
  partial: recorder.starting ? undefined : recorder.partialSegment,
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

/** Once it has ended, what was heard stays as it is. */
function next(current: WorkspaceRecording, recorder: RecorderState): WorkspaceRecording {
  const seen = seenOf(recorder);
  const momentId = seen.momentId ?? current.momentId;
  return seen.phase === 'ended'
    ? { ...current, phase: seen.phase, momentId }
    : { ...current, ...seen, momentId };
}

function update(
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
  file(changed.project, changed.momentId);
}

function file(project?: ProjectReference, momentId?: number): void {
  if (project && momentId !== undefined)
    useRecordingLinkFailures.getState().add({ project, momentId });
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
  const now = useRecorderStore.getState();
  const isKnown = useWorkspaceMeetingStore.getState().currentKey !== undefined;
  const projects = recordingProjects(userId);
  const follow = (recorder: RecorderState) => update((current) => next(current, recorder));
  /** One that goes on after its page was lost is still for the same project. */
  const identify = (recordingKey: string) =>
    update(({ project = projects.find(recordingKey), ...current }) => {
      if (project) projects.remember(recordingKey, project);
      return { ...current, recordingKey, project };
    });
  /** Without a network a moment comes late, and the next recording may run by then. */
  const takeSaved = (momentId: number, recordingKey?: string) => {
    if (recordingKey === undefined) return;
    const { recordings } = useWorkspaceMeetingStore.getState();
    const saved = Object.values(recordings).find((each) => each.recordingKey === recordingKey);
    if (saved)
      update((current) => ({ ...current, momentId: current.momentId ?? momentId }), saved.key);
    file(projects.find(recordingKey), momentId);
  };
  const stops = [
    useRecordingLinkFailures.getState().follow(userId),
    useRecorderStore.subscribe((recorder, before) => {
      const { lastSavedMomentId: saved, savedRecordingKey, recordingKey } = recorder;
      if (isRecordingUnderWay(recorder) && !isRecordingUnderWay(before)) begin(recorder);
      if (recordingKey && recordingKey !== before.recordingKey) identify(recordingKey);
      follow(recorder);
      if (saved !== undefined && saved !== before.lastSavedMomentId)
        takeSaved(saved, savedRecordingKey);
    }),
    useWorkspaceMeetingStore.subscribe(forgetUnused),
    onRecordedMoment(takeSaved),
  ];
  if (isRecordingUnderWay(now) && !isKnown) begin(now);
  follow(now);
  return () => stops.forEach((stop) => stop());
}
