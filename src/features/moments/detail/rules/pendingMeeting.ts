import { threadsHome } from '#features/assistant/chat/threadRoute.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';

/** Hands a moment to the assistant. Gives the path where the assistant takes it up. */
export function pendingMeetingForMoment(id: number, title: string): string {
  const { recordings } = useWorkspaceMeetingStore.getState();
  const recording = Object.values(recordings).find(({ momentId }) => momentId === id);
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
