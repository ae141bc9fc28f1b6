import { appRoutes } from '#routing/paths.ts';
import { parseThreadRoute, threadsHome } from '#features/assistant/chat/threadRoute.ts';
import {
  useWorkspaceMeetingStore,
  type WorkspaceRecording,
} from '#features/projects/workspaceMeetingStore.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';

/** The moment that the timeline or the moment page shows. */
function momentShown(path: string, search: string): number {
  const id =
    path === appRoutes.timeline
      ? new URLSearchParams(search).get('id')
      : /^\/moments\/(\d+)$/.exec(path)?.[1];
  return Number(id) || 0;
}

const holdsSomething = ({ phase, momentId, segments }: WorkspaceRecording): boolean =>
  phase !== 'ended' || momentId !== undefined || segments.length > 0;

/**
 * Hands the moment or the recording that the user looks at to the assistant's side of the workspace. Gives the path to
 * open there: the one last used, unless the recording belongs to another project.
 */
export function choosePendingMeeting(path: string, search: string, workPath: string): string {
  const { recordings, currentKey } = useWorkspaceMeetingStore.getState();
  const id = momentShown(path, search);
  const current = path === appRoutes.record && currentKey ? recordings[currentKey] : undefined;
  const recording = id
    ? Object.values(recordings).find(({ momentId }) => momentId === id)
    : current && holdsSomething(current)
      ? current
      : undefined;
  if (!id && !recording) return workPath;

  const open = useMomentStore.getState().currentDetail?.moment;
  const [threadPath = ''] = workPath.split('?');
  const thread = parseThreadRoute(threadPath);
  const project = recording?.project?.id;
  const stays = thread && (!project || thread.projectId === project);
  const target = stays ? workPath : threadsHome(project);
  useWorkspaceMeetingStore.setState({
    pending: {
      meeting: recording
        ? { kind: 'recording', key: recording.key }
        : { kind: 'moment', id, title: open?.id === id ? open.title : '' },
      pathname: stays ? threadPath : target,
    },
  });
  return target;
}
