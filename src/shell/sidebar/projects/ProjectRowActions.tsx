/*
 * Offers the two actions of a project row in two forms that share the same labels, icons and
 * callbacks. Both forms are rendered, and the pointer-coarse classes decide which one is
 * displayed, so no script has to detect the device. An action added to one form has to be added to
 * the other as well.
 */
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { EllipsisIcon, FolderTreeIcon, MessagesSquareIcon, PlusIcon } from '#ui/icons/icons.ts';

interface ProjectRowActionsProps {
  /**
   * Goes into the labels, so that the same button in different rows can be told apart by a screen
   * reader.
   */
  name: string;
  /** Whether the project shows its files instead of its threads. */
  filesView: boolean;
  onToggleView: () => void;
  onNewThread: () => void;
}

/** Shows the actions for a project in the sidebar: as two buttons, or as a menu on touch screens. */
export function ProjectRowActions({
  name,
  filesView,
  onToggleView,
  onNewThread,
}: ProjectRowActionsProps) {
  const { t } = useTranslation();
  // Names the view that a click leads to, not the current one: while files are shown, it offers
  // the chats. The icon follows the same rule.
  const viewLabel = t(filesView ? 'projects.tree.showChats' : 'projects.tree.showFiles', { name });
  const ViewIcon = filesView ? MessagesSquareIcon : FolderTreeIcon;
  const threadLabel = t('ui2.shell.sidebar.newProjectThread', { name });
  return (
    <>
      <span className="flex pointer-coarse:hidden">
        <IconButton
          aria-label={viewLabel}
          aria-pressed={filesView}
          className="vl-row-action"
          onClick={onToggleView}
        >
          <ViewIcon size={14} />
        </IconButton>
        <IconButton aria-label={threadLabel} className="vl-row-action" onClick={onNewThread}>
          <PlusIcon size={14} />
        </IconButton>
      </span>
      <DropdownMenu.Root>
        <DropdownMenu.Trigger>
          <IconButton
            aria-label={`${t('projects.workspace.menu')} · ${name}`}
            tooltip={false}
            className="vl-row-action hidden pointer-coarse:grid"
          >
            <EllipsisIcon size={16} />
          </IconButton>
        </DropdownMenu.Trigger>
        <DropdownMenu.Content align="end">
          <DropdownMenu.Item onSelect={onToggleView}>
            <ViewIcon />
            {viewLabel}
          </DropdownMenu.Item>
          <DropdownMenu.Item onSelect={onNewThread}>
            <PlusIcon />
            {threadLabel}
          </DropdownMenu.Item>
        </DropdownMenu.Content>
      </DropdownMenu.Root>
    </>
  );
}
