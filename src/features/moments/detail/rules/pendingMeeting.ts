import {
  useWorkspaceMeetingStore,
  type WorkspaceRecording,
} from '#features/projects/workspaceMeetingStore.ts';
import { threadsHome } from '#routing/threadRoute.ts';

/** Returns the recording on this device from which the moment was created. */
export const recordingOfMoment = (id: number): WorkspaceRecording | undefined =>
  Object.values(useWorkspaceMeetingStore.getState().recordings).find(
    ({ momentId }) => momentId === id,
  );

/**
 * Attaches the moment to the next chat with the assistant, and returns the path of the page on which that chat begins.
 */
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
