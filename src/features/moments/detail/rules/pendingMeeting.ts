import { threadsHome } from '#routing/threadRoute.ts';
import {
  useWorkspaceMeetingStore,
  type WorkspaceRecording,
} from '#features/projects/workspaceMeetingStore.ts';

/** The recording of this device that became a moment. */
export const recordingOfMoment = (id: number): WorkspaceRecording | undefined =>
  Object.values(useWorkspaceMeetingStore.getState().recordings).find(
    ({ momentId }) => momentId === id,
  );

/** Hands a moment to the assistant. Gives the path where the assistant takes it up. */
export function pendingMeetingForMoment(id: number, title: string): string {
  const recording = recordingOfMoment(id);
  const pathname = threadsHome(recording?.project?.id);
  useWorkspaceMeetingStore.setState({
    pending: {
      meeting: recording
        ? { kind: 'recording', key: recording.key }
        : { kind: 'moment', id, title },
      pathname,
    },
  });
  return pathname;
}
