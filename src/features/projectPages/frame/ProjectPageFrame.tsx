/*
 * Wraps a tab of a project in the shared page layout. `useProject` supplies the record, and until
 * there is one the frame shows a placeholder or a load error with a link back to the project list.
 * Once the record is there, the frame calls `children` with it, so a tab never has to handle a
 * missing project.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { ProjectMenu } from '#features/projects/ProjectMenu.tsx';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FolderIcon } from '#ui/icons/icons.ts';
import { BackLink } from '#ui/page/BackLink.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { ProjectTabName } from './projectTabs.ts';
import { useProject } from './useProject.ts';

interface ProjectPageFrameProps {
  projectId: string;
  tab: ProjectTabName;
  /**
   * A function rather than plain nodes, so that the tab's content is created only when a project
   * exists. `reload` lets the tab fetch the project again after changing it.
   */
  children: (project: ProjectRecord, reload: () => Promise<void>) => ReactNode;
}

/** Shows the header of a project's page, and the tab once the project has loaded. */
export function ProjectPageFrame({ projectId, tab, children }: ProjectPageFrameProps) {
  const { t } = useTranslation();
  const project = useProject(projectId);
  const { value, reload, isGone } = project;
  // The name is undefined until the project is known.
  usePageTitle(value?.name);

  // `isGone` comes first, so a project that was deleted or left shows the "not found" state even
  // if a record is still at hand. Below this block `value` is always defined.
  if (isGone || !value)
    return (
      <PageFrame>
        <PageHeader
          title={isGone ? t('projects.detail.notFound') : '…'}
          leading={<BackLink to={appRoutes.projects} label={t('projects.detail.back')} />}
          breadcrumb={[{ label: t('projects.title'), to: appRoutes.projects }]}
        />
        {isGone ? (
          <EmptyState
            icon={FolderIcon}
            title={t('projects.detail.notFoundHint')}
            action={
              <Button asChild variant="secondary" size="sm">
                <Link to={appRoutes.projects}>{t('projects.detail.backToList')}</Link>
              </Button>
            }
          />
        ) : (
          <LoadedView
            loaded={project}
            message={t('projects.detail.loadFailed')}
            placeholder={<Skeleton variant="rows" rows={5} />}
          >
            {() => null}
          </LoadedView>
        )}
      </PageFrame>
    );
  // With a loaded project, the back link and the breadcrumb lead to its threads. Before that, they
  // lead to the list of projects.
  const threads = appRoutes.projectThreads(projectId);
  return (
    <PageFrame>
      <PageHeader
        title={t(`projects.detail.tabs.${tab}`)}
        leading={<BackLink to={threads} label={t('projects.workspace.chat')} />}
        breadcrumb={[{ label: value.name, to: threads }]}
        actions={<ProjectMenu projectId={projectId} />}
      />
      {children(value, reload)}
    </PageFrame>
  );
}
