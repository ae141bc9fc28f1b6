import { recordingOfMoment } from '#features/moments/detail/rules/pendingMeeting.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import {
  currentRecording,
  type MeetingReference,
  useWorkspaceMeetingStore,
  type WorkspaceRecording,
} from '#features/projects/workspaceMeetingStore.ts';
import { momentInView } from '#routing/momentInView.ts';
import { appRoutes } from '#routing/paths.ts';
import { parseThreadRoute, threadsHome } from '#routing/threadRoute.ts';

function referenceTo(recording?: WorkspaceRecording, id?: number): MeetingReference | undefined {
  if (recording) return { kind: 'recording', key: recording.key };
  if (id === undefined) return undefined;
  const open = useMomentStore.getState().currentDetail?.moment;
  return { kind: 'moment', id, title: open?.id === id ? open.title : '' };
}

/**
 * Passes the open moment or the running recording to the assistant, and returns the path of the assistant's page to
 * open. `assistantPath` is the page of the assistant that was open last.
 */
export function choosePendingMeeting(path: string, search: string, assistantPath: string): string {
  const id = momentInView(path, search);
  const current = path === appRoutes.record ? currentRecording() : undefined;
  // A recording that has ended is passed only if its moment is open.
  const running = current?.phase === 'ended' ? undefined : current;
  const recording = id === undefined ? running : recordingOfMoment(id);
  const meeting = referenceTo(recording, id);
  if (!meeting) return assistantPath;

  const [threadPath = ''] = assistantPath.split('?');
  const thread = parseThreadRoute(threadPath);
  const project = recording?.project?.id;
  const stays = thread && (!project || thread.projectId === project);
  const target = stays ? assistantPath : threadsHome(project);
  useWorkspaceMeetingStore.setState({
    pending: { meeting, pathname: stays ? threadPath : target },
  });
  return target;
}
