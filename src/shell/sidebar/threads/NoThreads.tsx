import { useTranslation } from '#texts/texts.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { EmptyAction } from '../EmptyAction.tsx';
import { SidebarSkeleton } from '../SidebarSkeleton.tsx';
import type { WorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';

interface NoThreadsProps {
  model: WorkspaceSidebarModel;
  projectId?: string;
}

/** Stands in a list without threads: they are on their way, they failed to arrive, or there are none yet. */
export function NoThreads({ model, projectId }: NoThreadsProps) {
  const { t } = useTranslation();
  const nested = projectId !== undefined;
  if (model.threadsLoading) return nested ? null : <SidebarSkeleton />;
  if (model.threadsFailed && !nested) {
    return (
      <LoadFailedView variant="inline" cause={model.threadsError} onRetry={model.reloadThreads} />
    );
  }
  return (
    <EmptyAction nested={nested} onClick={() => model.newThread(projectId)}>
      {t('ui2.shell.sidebar.startThread')}
    </EmptyAction>
  );
}
