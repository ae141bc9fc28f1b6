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

/** Files recordings in the projects that they are made for, also those that lose their page before they have a moment. */
export function addRecordingsToProjects(userId: number): () => void {
  const links = useRecordingLinkFailures.getState();
  const projects = recordingProjects(userId);
  const file = (project?: ProjectReference, momentId?: number) => {
    if (project && momentId !== undefined) links.add({ project, momentId });
  };
  /** One that goes on after its page was lost is still for the same project. */
  const identify = (recordingKey: string) =>
    changeRecording(({ project = projects.find(recordingKey), ...current }) => {
      if (project) projects.remember(recordingKey, project);
      return { ...current, recordingKey, project };
    });
  /** Without a network a moment comes late, and the next recording may run by then. */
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
  const known = () => useWorkspaceMeetingStore.getState().recordings;
  const fileChanged = (before: ReturnType<typeof known>) => {
    for (const [key, recording] of Object.entries(known())) {
      if (recording === before[key]) continue;
      const { project, momentId, phase, recordingKey } = recording;
      const left = before[key]?.project;
      // Nor is it for whoever goes on with it in another page.
      if (left && !project && recordingKey) projects.forget(recordingKey);
      // What is said from now on is no longer said for the project.
      if (left && !project && momentId !== undefined && phase !== 'ended')
        void projectRecordingsApi.takeFromProject(left, [momentId]).catch(reportUnlessGone);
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
      // Nobody goes on with it: the device need not know any longer what the project is called.
      if (savedRecordingKey) projects.forget(savedRecordingKey);
    }),
    useWorkspaceMeetingStore.subscribe((_now, before) => fileChanged(before.recordings)),
    onRecordedMoment(takeSaved),
  ];
  // Nobody has seen what began before this, or ended on a page without a frame.
  const { recordingKey } = useRecorderStore.getState();
  const { currentKey = '' } = useWorkspaceMeetingStore.getState();
  if (recordingKey && known()[currentKey]?.recordingKey === undefined) identify(recordingKey);
  fileChanged({});
  return () => stops.forEach((stop) => stop());
}
