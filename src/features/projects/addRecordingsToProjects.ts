import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { onRecordedMoment } from '#features/upload/sending/recordedMoment.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { isProjectGone } from './failures.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import { recordingProjects } from './recordingProjects.ts';
import type { ProjectReference } from './records.ts';
import { projectRecordingsApi } from './recordingsApi.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';
import { changeRecording } from './workspaceRecording.ts';

function reportUnlessGone(failure: unknown): void {
  if (!isProjectGone(failure)) reportUnexpectedError(failure);
}

/** Adds the moment of each recording to the project for which it was recorded. Returns a function that stops this. */
export function addRecordingsToProjects(userId: number): () => void {
  const links = useRecordingLinkFailures.getState();
  const projects = recordingProjects(userId);
  const file = (project?: ProjectReference, momentId?: number) => {
    if (project && momentId !== undefined) links.add({ project, momentId });
  };
  /** Stores the project of a recording, so that another page that continues the recording knows the project, too. */
  const identify = (recordingKey: string) =>
    changeRecording(({ project = projects.find(recordingKey), ...current }) => {
      if (project) projects.remember(recordingKey, project);
      return { ...current, recordingKey, project };
    });
  /** The service may create the moment when another recording is already running, so find the recording by its key. */
  const takeSaved = (momentId: number, recordingKey?: string) => {
    if (recordingKey === undefined) return;
    const { recordings } = useWorkspaceMeetingStore.getState();
    const saved = Object.values(recordings).find((each) => each.recordingKey === recordingKey);
    if (saved)
      changeRecording(
        (current) => ({ ...current, momentId: current.momentId ?? momentId }),
        saved.key,
      );
    file(projects.find(recordingKey), momentId);
  };
  const currentRecordings = () => useWorkspaceMeetingStore.getState().recordings;
  const fileChanged = (before: ReturnType<typeof currentRecordings>) => {
    for (const [key, recording] of Object.entries(currentRecordings())) {
      if (recording === before[key]) continue;
      const { project, momentId, phase, recordingKey } = recording;
      const formerProject = before[key]?.project;
      // Forget the project from which the user has removed the recording. Otherwise, another page that continues the
      // recording would add it again.
      if (formerProject && !project && recordingKey) projects.forget(recordingKey);
      // The user has removed a running recording from its project, so remove its moment from the project, too.
      if (formerProject && !project && momentId !== undefined && phase !== 'ended')
        void projectRecordingsApi
          .takeFromProject(formerProject, [momentId])
          .catch(reportUnlessGone);
      file(project, momentId);
    }
  };
  const stops = [
    links.follow(userId),
    useRecorderStore.subscribe((recorder, before) => {
      const { lastSavedMomentId: saved, savedRecordingKey, recordingKey } = recorder;
      if (recordingKey && recordingKey !== before.recordingKey) identify(recordingKey);
      if (saved === undefined || saved === before.lastSavedMomentId) return;
      takeSaved(saved, savedRecordingKey);
      // No other page can continue a saved recording, so its project needn't be stored any longer.
      if (savedRecordingKey) projects.forget(savedRecordingKey);
    }),
    useWorkspaceMeetingStore.subscribe((_now, before) => fileChanged(before.recordings)),
    onRecordedMoment(takeSaved),
  ];
  // Handle recordings that began before the subscriptions above.
  const { recordingKey } = useRecorderStore.getState();
  const { currentKey = '' } = useWorkspaceMeetingStore.getState();
  if (recordingKey && currentRecordings()[currentKey]?.recordingKey === undefined)
    identify(recordingKey);
  fileChanged({});
  return () => stops.forEach((stop) => stop());
}
