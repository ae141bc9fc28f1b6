/*
 * Shows two collapsible sections, one for projects and one for personal threads, each with its own
 * buttons in the title line. The data and most actions come from `model`, and navigation comes
 * from the command scope. Projects are reloaded on mounting and again through `useRevalidation`,
 * whereas the threads are shown as the model delivers them.
 */
import { type ReactNode, useEffect } from 'react';
import { formatShortcut } from '#features/assistant/chat/shortcuts.ts';
import { LocalProjectImport } from '#features/projects/LocalProjectImport.tsx';
import { isDesktopHost } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { FolderPlusIcon, FoldersIcon, PlusIcon } from '#ui/icons/icons.ts';
import { newThread as newThreadCommand } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { openProjectForm } from './projects/openProjectForm.ts';
import { ProjectList } from './projects/ProjectList.tsx';
import { SidebarSection } from './SidebarSection.tsx';
import { SidebarThreadList } from './threads/SidebarThreadList.tsx';
import type { WorkspaceSidebarModel } from './useWorkspaceSidebarModel.ts';

interface SectionActionProps {
  label: string;
  /**
   * The raw key combination, formatted only when present. Without it the tooltip shows no keys.
   */
  shortcut?: string;
  onClick: () => void;
  children: ReactNode;
}

/**
 * An icon alone has no text, so `label` is required and becomes the button's accessible name.
 */
const SectionAction = ({ label, shortcut, onClick, children }: SectionActionProps) => (
  <IconButton
    data-tooltip-keys={shortcut && formatShortcut(shortcut)}
    aria-label={label}
    className="vl-row-action"
    onClick={onClick}
  >
    {children}
  </IconButton>
);

/** Lists the user's projects and personal threads. */
export function WorkLists({ model }: { model: WorkspaceSidebarModel }) {
  const { t } = useTranslation();
  // `projectId` is set on the page of a project and decides below whether the button for a new
  // thread may advertise the shortcut.
  const { go, projectId } = useCommandScope();
  // `newThread` is the model's function, not the command imported as `newThreadCommand`, which
  // only lends its keys here. `reloadProjects` must keep its identity between renders, because the
  // effect below runs again whenever it changes.
  const { projects, personalThreads, personalArchived, newThread, reloadProjects } = model;
  // Other members may rename or close projects at any time, so keep the list up to date.
  useEffect(() => void reloadProjects(), [reloadProjects]);
  // The effect above covers only mounting, so this keeps a sidebar that stays open for hours up to
  // date.
  useRevalidation(reloadProjects, { eachMinute: true });
  // Projects count as empty only after a successful load: zero projects while loading or after a
  // failure give `false`. The thread section looks at current threads alone, so zero threads and
  // three archived ones still count as empty.
  return (
    <>
      <SidebarSection
        id="projects"
        title={t('ui2.shell.sidebar.projects')}
        empty={projects.length === 0 && !model.projectsLoading && !model.projectsFailed}
        actions={
          <>
            <SectionAction
              label={t('ui2.shell.sidebar.allProjects')}
              onClick={() => void go(appRoutes.projects)}
            >
              <FoldersIcon size={14} />
            </SectionAction>
            <LocalProjectImport compact />
            {/* On desktops, `LocalProjectImport` creates projects. */}
            {!isDesktopHost() && (
              <SectionAction label={t('ui2.shell.sidebar.newProject')} onClick={openProjectForm}>
                <FolderPlusIcon size={14} />
              </SectionAction>
            )}
          </>
        }
      >
        <ProjectList model={model} />
      </SidebarSection>
      <SidebarSection
        id="assistant"
        title={t('ui2.shell.workspace.history')}
        empty={personalThreads.length === 0}
        actions={
          <SectionAction
            label={t('ui2.shell.sidebar.newThread')}
            // On the page of a project, the shortcut starts a thread in that project instead.
            shortcut={projectId ? undefined : newThreadCommand.keys}
            onClick={() => newThread()}
          >
            <PlusIcon size={14} />
          </SectionAction>
        }
      >
        <SidebarThreadList model={model} threads={personalThreads} archived={personalArchived} />
      </SidebarSection>
    </>
  );
}
