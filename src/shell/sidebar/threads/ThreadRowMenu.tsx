import { useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton, type IconButtonProps } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import {
  ArchiveIcon,
  ArchiveRestoreIcon,
  EllipsisIcon,
  PencilIcon,
  TrashIcon,
} from '#ui/icons/icons.ts';
import type { ShellThread, ThreadRowActions } from './shellThreads.ts';

interface ThreadRowMenuProps {
  thread: ShellThread;
  actions: ThreadRowActions;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Called after the menu has closed. Otherwise, the menu would take the focus from the title field. */
  onRename: () => void;
  /** Called after the menu has closed without "Rename", to set the focus. */
  onLeave: () => void;
}

const MoreButton = (props: IconButtonProps) => (
  <IconButton {...props} tabIndex={-1} tooltip={false} className="vl-row-action">
    <EllipsisIcon size={16} />
  </IconButton>
);

/** Shows the button at the end of a thread's row, and its menu. */
export function ThreadRowMenu(props: ThreadRowMenuProps) {
  const { thread, actions, open, onOpenChange, onRename, onLeave } = props;
  const { t } = useTranslation();
  const running = thread.status === 'running';
  const label = t('ui2.threadView.manage.more', { title: thread.title });
  const renames = useRef(false);
  const wasOpened = useWasTrue(open);
  // Render the menu only after its first use, because menus are expensive and lists can be long.
  if (!wasOpened) {
    return (
      <MoreButton aria-label={label} aria-haspopup="menu" onClick={() => onOpenChange(true)} />
    );
  }
  return (
    <DropdownMenu.Root open={open} onOpenChange={onOpenChange}>
      <DropdownMenu.Trigger>
        <MoreButton aria-label={label} />
      </DropdownMenu.Trigger>
      <DropdownMenu.Content
        side="right"
        align="start"
        onCloseAutoFocus={(event) => {
          event.preventDefault();
          if (renames.current) onRename();
          else onLeave();
          renames.current = false;
        }}
      >
        {!thread.isUnsent && (
          <>
            <DropdownMenu.Item onSelect={() => void (renames.current = true)}>
              <PencilIcon />
              {t('ui2.threadView.manage.rename')}
            </DropdownMenu.Item>
            <DropdownMenu.Item
              disabled={running}
              onSelect={() => actions.setArchived(thread, !thread.archived)}
            >
              {thread.archived ? <ArchiveRestoreIcon /> : <ArchiveIcon />}
              {t(
                thread.archived
                  ? 'ui2.threadView.manage.unarchive'
                  : 'ui2.threadView.manage.archive',
              )}
            </DropdownMenu.Item>
            <DropdownMenu.Separator />
          </>
        )}
        <DropdownMenu.Item danger disabled={running} onSelect={() => actions.remove(thread)}>
          <TrashIcon />
          {t('ui2.threadView.header.delete')}
        </DropdownMenu.Item>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
