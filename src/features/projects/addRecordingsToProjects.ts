import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { onRecordedMoment } from '#features/upload/sending/recordedMoment.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { isProjectGone } from './failures.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import { recordingProjects } from './recordingProjects.ts';
import { projectRecordingsApi } from './recordingsApi.ts';
import type { ProjectReference } from './records.ts';
import {
  currentRecording,
  useWorkspaceMeetingStore,
  type WorkspaceRecording,
} from './workspaceMeetingStore.ts';

function reportUnlessGone(failure: unknown): void {
  if (!isProjectGone(failure)) reportUnexpectedError(failure);
}

/** Adds the moment of each recording to the project for which it was recorded. Returns a function that stops this. */
export function addRecordingsToProjects(userId: number): () => void {
  const links = useRecordingLinkFailures.getState();
  const projects = recordingProjects(userId);
  const { changeRecording } = useWorkspaceMeetingStore.getState();
  const recordings = () => useWorkspaceMeetingStore.getState().recordings;

  /** Stores the project of the current recording, so that another page that continues it knows the project, too. */
  function rememberProject(recordingKey: string): void {
    const current = currentRecording();
    if (!current) return;
    const project = current.project ?? projects.find(recordingKey);
    if (project) projects.remember(recordingKey, project);
    changeRecording(current.key, { recordingKey, project });
  }

  /** Adds a new moment to its project. Finds the recording by its key, because the next one may already be running. */
  function addMoment(momentId: number, recordingKey: string): void {
    const recording = Object.values(recordings()).find(
      (each) => each.recordingKey === recordingKey,
    );
    if (recording) changeRecording(recording.key, { momentId: recording.momentId ?? momentId });
    const project = projects.find(recordingKey);
    if (project) links.add({ project, momentId });
  }

  /** Called after the user has removed a recording from its project, or has left the project. */
  function removeFromProject(recording: WorkspaceRecording, project: ProjectReference): void {
    const { recordingKey, momentId, phase } = recording;
    // Forget the project, so that another page that continues the recording doesn't add it again.
    if (recordingKey) projects.forget(recordingKey);
    // A finished recording stays in a project that the user has left, unless they have chosen to take it out.
    if (momentId === undefined || phase === 'ended') return;
    void projectRecordingsApi.takeFromProject(project, [momentId]).catch(reportUnlessGone);
  }

  function handleChanges(before: Record<string, WorkspaceRecording>): void {
    for (const [key, recording] of Object.entries(recordings())) {
      if (recording === before[key]) continue;
      const { project, momentId } = recording;
      const formerProject = before[key]?.project;
      if (project && momentId !== undefined) links.add({ project, momentId });
      if (!project && formerProject) removeFromProject(recording, formerProject);
    }
  }

  const stops = [
    links.follow(userId),
    onRecordedMoment(addMoment),
    useWorkspaceMeetingStore.subscribe((_now, before) => handleChanges(before.recordings)),
    useRecorderStore.subscribe((recorder, before) => {
      const { recordingKey, lastSavedMomentId, savedRecordingKey } = recorder;
      if (recordingKey && recordingKey !== before.recordingKey) rememberProject(recordingKey);
      const isSaved = lastSavedMomentId !== before.lastSavedMomentId;
      if (!isSaved || lastSavedMomentId === undefined || !savedRecordingKey) return;
      addMoment(lastSavedMomentId, savedRecordingKey);
      // No other page can continue a saved recording, so its project needn't be stored any longer.
      projects.forget(savedRecordingKey);
    }),
  ];
  // Handle recordings that began before the subscriptions above.
  const { recordingKey } = useRecorderStore.getState();
  if (recordingKey && !currentRecording()?.recordingKey) rememberProject(recordingKey);
  handleChanges({});
  return () => stops.forEach((stop) => stop());
}
