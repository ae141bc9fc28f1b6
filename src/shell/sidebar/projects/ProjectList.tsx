/*
 * Chooses what the project section of the sidebar shows: a failure with a retry, a skeleton, or
 * the projects with the ways to add one. The data and actions come from the sidebar model, and the
 * only state kept here is whether the list is shown in full.
 */
import { useState } from 'react';
import { LocalProjectImport } from '#features/projects/LocalProjectImport.tsx';
import { isDesktopHost } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { EmptyAction } from '../EmptyAction.tsx';
import { MoreToggle } from '../MoreToggle.tsx';
import { SidebarSkeleton } from '../SidebarSkeleton.tsx';
import { keepActiveVisible } from '../threads/shellThreads.ts';
import { shownAtFirst } from '../threads/SidebarThreadList.tsx';
import type { WorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';
import { NewProjectForm } from './NewProjectForm.tsx';
import { ProjectNode } from './ProjectNode.tsx';

export function ProjectList({ model }: { model: WorkspaceSidebarModel }) {
  const { t } = useTranslation();
  const [all, showAll] = useState(false);
  const { projects, creating } = model;
  // Checked before loading, so a failure stays visible even if the model reports both.
  if (model.projectsFailed) {
    return (
      <LoadFailedView
        variant="inline"
        message={t('ui2.shell.sidebar.projectsFailed')}
        cause={model.projectsError}
        onRetry={model.reloadProjects}
      />
    );
  }
  if (model.projectsLoading) return <SidebarSkeleton />;

  // A shortened list still contains the active project. With a limit of 3 and the fifth of six
  // active, it holds items 1, 2, 3 and 5.
  const shown = all ? projects : keepActiveVisible(projects, shownAtFirst, ({ active }) => active);
  // An open form counts as content, so the offers to add a first project disappear while the user
  // types a name.
  const isEmpty = projects.length === 0 && !creating;
  return (
    <>
      {creating && <NewProjectForm model={model} />}
      {isEmpty && !isDesktopHost() && (
        <EmptyAction onClick={() => model.setCreating(true)}>
          {t('ui2.shell.sidebar.newProject')}
        </EmptyAction>
      )}
      {/* The import continues after its project has appeared in the list, so hide the button without unmounting it. */}
      <div hidden={!isEmpty}>
        <LocalProjectImport row />
      </div>
      <ul className="flex flex-col gap-px">
        {shown.map((node) => (
          <ProjectNode key={node.project.project_id} node={node} model={model} />
        ))}
      </ul>
      {projects.length > shownAtFirst && <MoreToggle all={all} onChange={showAll} />}
    </>
  );
}
