/*
 * Offers renaming, archiving and deleting for one thread. The row that contains the menu controls
 * whether it is open and where the focus goes afterwards. Archiving and deleting are passed to
 * `actions` together with the thread, while renaming only tells the row to begin.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import {
  ArchiveIcon,
  ArchiveRestoreIcon,
  EllipsisIcon,
  PencilIcon,
  TrashIcon,
} from '#ui/icons/icons.ts';
import { rowActionLook } from './rowLooks.ts';
import type { ShellThread, ThreadRowActions } from './shellThreads.ts';

interface ThreadMenuProps {
  thread: ShellThread;
  actions: ThreadRowActions;
  /**
   * Controlled from outside: the menu opens or closes only when the parent answers `onOpenChange`
   * with a new value.
   */
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onRename: () => void;
  /** Takes the focus over from the closing menu. */
  onClosed: () => void;
}

interface ItemProps {
  icon: ReactNode;
  danger?: boolean;
  disabled?: boolean;
  onSelect: () => void;
  children: string;
}

/**
 * `danger` is taken out of the rest because it only selects classes. `disabled` and `onSelect`
 * reach the menu item through the spread.
 */
const Item = ({ icon, danger, children, ...attributes }: ItemProps) => (
  <DropdownMenu.Item
    {...attributes}
    className={cn(
      danger && 'text-danger data-highlighted:bg-danger/10 data-highlighted:text-danger',
    )}
  >
    {icon}
    {children}
  </DropdownMenu.Item>
);

/** What can be done with a thread, behind the button at the end of its row. */
export function ThreadMenu(props: ThreadMenuProps) {
  const { thread, actions, open, onOpenChange, onRename, onClosed } = props;
  const { t } = useTranslation();
  // Blocks archiving, restoring and deleting while the thread is at work. Renaming stays possible.
  const running = thread.status === 'running';
  return (
    <DropdownMenu.Root open={open} onOpenChange={onOpenChange}>
      <DropdownMenu.Trigger asChild>
        <IconButton
          tabIndex={-1}
          aria-label={t('ui2.threadView.manage.more', { title: thread.title })}
          tooltip={false}
          className={rowActionLook}
        >
          <EllipsisIcon size={16} />
        </IconButton>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content
        side="right"
        align="start"
        onCloseAutoFocus={(event) => {
          // By default the menu would return the focus to its trigger, and that could take it away
          // from a name field that has just opened.
          event.preventDefault();
          // Since the default is cancelled, the parent must place the focus itself, or keyboard
          // users lose their position.
          onClosed();
        }}
      >
        <Item icon={<PencilIcon />} onSelect={onRename}>
          {t('ui2.threadView.manage.rename')}
        </Item>
        <Item
          icon={thread.archived ? <ArchiveRestoreIcon /> : <ArchiveIcon />}
          disabled={running}
          onSelect={() => actions.setArchived(thread, !thread.archived)}
        >
          {t(thread.archived ? 'ui2.threadView.manage.unarchive' : 'ui2.threadView.manage.archive')}
        </Item>
        <DropdownMenu.Separator />
        <Item
          danger
          icon={<TrashIcon />}
          disabled={running}
          onSelect={() => actions.remove(thread)}
        >
          {t('ui2.threadView.header.delete')}
        </Item>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
