/*
 * Draws one project row and the region below it, which holds either the project's threads or its
 * files. What to show arrives ready in the node, and clicks go back to the sidebar model, which
 * leads to a new node. The chevron just opens or closes the region, while a click on the name
 * starts a thread.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import {
  CloudIcon,
  FolderIcon,
  FolderOpenIcon,
  LaptopIcon,
  MonitorSmartphoneIcon,
  UsersIcon,
} from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { OpenChevron } from '../OpenChevron.tsx';
import { SidebarThreadList } from '../threads/SidebarThreadList.tsx';
import type { WorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';
import type { ProjectNodeModel } from './projectNodes.ts';
import { ProjectRowActions } from './ProjectRowActions.tsx';

/**
 * The import sits inside a function, so the code of the file tree isn't fetched until lazyPart
 * calls it.
 */
const ProjectFileTreeSource = lazyPart(
  'project-files',
  async () => (await import('../files/ProjectFileTreeSource.tsx')).ProjectFileTreeSource,
);

/**
 * Needs an entry for each placement that a node can have, as the icon is looked up without a
 * fallback.
 */
const placementIcons = { local: LaptopIcon, device: MonitorSmartphoneIcon, cloud: CloudIcon };

interface ProjectNodeProps {
  node: ProjectNodeModel;
  model: WorkspaceSidebarModel;
}

/** Shows a project in the sidebar, with its threads or its files below it. */
export function ProjectNode({ node, model }: ProjectNodeProps) {
  const { t } = useTranslation();
  const { project, expanded, filesView, placement, threads, archived } = node;
  const { project_id: id, name, role } = project;
  // Links the chevron's aria-controls to the region. The region is hidden rather than removed when
  // collapsed, so the id continues to exist.
  const regionId = `vl-shell-project-${id}`;
  const ProjectIcon = expanded ? FolderOpenIcon : FolderIcon;
  const PlacementIcon = placementIcons[placement];
  const showsThreads = expanded && !filesView;
  // Tells whether a visible row below already stands for the open thread. If so, the active
  // project gets aria-current 'true' and medium weight; if it is collapsed or shows files, it gets
  // 'page' itself. Archived threads count as well.
  const marksThread = showsThreads && [...threads, ...archived].some((thread) => thread.active);
  const placementText = t(`ui2.shell.sidebar.placement.${placement}`);
  // Shared by the name button and the row's new-thread action. The project is toggled with true
  // first, so that the new thread has its list in view.
  const startThread = () => {
    model.toggleProject(id, true);
    model.newThread(id);
  };
  // The file tree stays mounted in both views and is switched through enabled, whereas the thread
  // list is mounted only while shown. The ignore rules are joined into one string, since equal
  // strings compare as equal even if the array is a new one: ['dist', 'tmp'] becomes two lines of
  // text.
  return (
    <li>
      <div className="group/row relative flex items-center">
        <button
          type="button"
          aria-label={name}
          aria-expanded={expanded}
          aria-controls={regionId}
          className="absolute left-1 z-1 grid size-6 place-items-center rounded-sm hover:bg-ink/8 pointer-coarse:left-0 pointer-coarse:size-11"
          onClick={() => model.toggleProject(id)}
        >
          <OpenChevron open={expanded} />
        </button>
        <button
          type="button"
          aria-current={node.active ? (marksThread ? 'true' : 'page') : undefined}
          data-tooltip={name}
          className={cn(
            'vl-row',
            'pl-8 aria-[current=true]:font-medium group-focus-within/row:pr-15 group-hover/row:pr-15 pointer-coarse:pr-12!',
          )}
          onClick={startThread}
        >
          <ProjectIcon size={16} strokeWidth={1.7} className="shrink-0 text-muted" />
          <span className="min-w-0 truncate">{name}</span>
          {role !== 'owner' && (
            <UsersIcon
              size={13}
              aria-hidden={false}
              aria-label={t(`projects.roles.${role}`)}
              className="shrink-0 text-faint"
            />
          )}
          <PlacementIcon
            size={13}
            aria-hidden={false}
            aria-label={placementText}
            className="ml-auto shrink-0 text-faint pointer-fine:group-focus-within/row:hidden pointer-fine:group-hover/row:hidden"
          />
        </button>
        <span className="vl-row-actions">
          <ProjectRowActions
            name={name}
            filesView={filesView}
            onToggleView={() => model.toggleProjectView(id)}
            onNewThread={startThread}
          />
        </span>
      </div>
      <div id={regionId} hidden={!expanded}>
        <ProjectFileTreeSource
          projectId={id}
          enabled={expanded && filesView}
          rulesKey={project.ignore_rules.join('\n')}
        />
        {showsThreads && (
          <SidebarThreadList model={model} projectId={id} threads={threads} archived={archived} />
        )}
      </div>
    </li>
  );
}
