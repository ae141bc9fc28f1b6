/*
 * Draws the file tree of a project below a heading with the buttons for refreshing and for the
 * settings. `useProjectFileTree` supplies one model, which the heading and all levels share. Key
 * presses rise from the rows to the wrapper around the list, which moves the focus between the
 * elements marked with `data-file-row`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { CloudIcon, HardDriveIcon, SettingsIcon } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import type { FileSource } from './projectFiles.ts';
import { ProjectFileTreeLevel } from './ProjectFileTreeLevel.tsx';
import { useProjectFileTree } from './useProjectFileTree.ts';

interface ProjectFileTreeProps {
  projectId: string;
  /**
   * `ProjectFileTreeSource` makes this part of the component's `key`, so another source mounts a
   * new tree instead of changing this one.
   */
  source: FileSource;
  /**
   * If false, the tree is hidden but stays mounted, so its React state survives until it is shown
   * again.
   */
  enabled: boolean;
}

export function ProjectFileTree({ projectId, source, enabled }: ProjectFileTreeProps) {
  const { t } = useTranslation();
  const tree = useProjectFileTree(projectId, source, enabled);
  // The empty path is the root of the project. Its loading state disables the refresh button and
  // animates the icon, while each level below shows its own loading note.
  const { loading } = tree.useDirectory('');
  const SourceIcon = source === 'local' ? HardDriveIcon : CloudIcon;
  return (
    <div hidden={!enabled}>
      <div className="flex h-7 items-center gap-1.5 pr-1 pl-8 text-xs text-faint pointer-coarse:h-9">
        <SourceIcon size={13} className="shrink-0" />
        <span className="min-w-0 flex-1 truncate">
          {t(source === 'local' ? 'projects.cloud.tabLocal' : 'projects.cloud.tabCloud')}
        </span>
        <span className="flex shrink-0">
          <IconButton
            aria-label={t('projects.tree.refresh')}
            disabled={loading}
            className="vl-row-action"
            onClick={tree.refresh}
          >
            <AnimatedIcon kind="refresh" size={13} busy={loading} />
          </IconButton>
          <IconButton
            aria-label={t('projects.tree.settings')}
            className="vl-row-action"
            onClick={tree.settings}
          >
            <SettingsIcon size={13} />
          </IconButton>
        </span>
      </div>
      <div
        // This element only lets the arrow keys move between the rows, which are buttons.
        role="presentation"
        onKeyDown={(event) => handleListKeyNav(event, '[data-file-row]')}
      >
        <ProjectFileTreeLevel tree={tree} path="" depth={0} label={t('projects.tree.files')} />
      </div>
    </div>
  );
}
