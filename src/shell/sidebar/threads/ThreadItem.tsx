/*
 * Renders one thread row that switches between a link with a menu and a title field. The menu's
 * open state lives here, because a right click or a key on the link opens it as well as the menu's
 * own button. Renaming starts from the menu and ends in endRenaming, for both commit and cancel,
 * which brings the link back before it may get the focus.
 */
import { type KeyboardEvent, type MouseEvent, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { Link } from 'react-router';
import { ThreadTitleInput } from '#features/assistant/chat/threads/ThreadTitleInput.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { StatusMark } from '../StatusMark.tsx';
import type { ShellThread, ThreadRowActions } from './shellThreads.ts';
import { ThreadRowMenu } from './ThreadRowMenu.tsx';

interface ThreadItemProps {
  thread: ShellThread;
  actions: ThreadRowActions;
  /** Whether the row is below a project. */
  nested?: boolean;
}

/**
 * Accepts the context menu key and Shift+F10, the usual keyboard ways to open a context menu. F10
 * alone does nothing here.
 */
const opensMenu = ({ key, shiftKey }: KeyboardEvent): boolean =>
  key === 'ContextMenu' || (key === 'F10' && shiftKey);

/** Shows a thread in the sidebar: a link with a menu, or a field while the user renames the thread. */
export function ThreadItem({ thread, actions, nested = false }: ThreadItemProps) {
  const { t } = useTranslation();
  const link = useRef<HTMLAnchorElement>(null);
  const [menuOpen, setMenuOpen] = useState(false);
  const [renaming, setRenaming] = useState(false);
  const { title, status, active } = thread;
  useEffect(() => {
    // Runs on mount and when the thread becomes active, not when the list around it grows. With
    // "nearest", a row that is already in view doesn't move.
    if (active) link.current?.scrollIntoView({ block: 'nearest' });
  }, [active]);

  function endRenaming(): void {
    // If the user has clicked elsewhere, the field has already lost the focus.
    const isFocused = isTextInput(document.activeElement);
    // Renders at once, because the link doesn't exist while the field is shown and the ref would
    // still be null on the next line. The focus is read before this, since removing the field
    // loses it.
    flushSync(() => setRenaming(false));
    if (isFocused) link.current?.focus();
  }
  if (renaming)
    return (
      <div className={cn('mb-px flex items-center gap-2', nested && 'pl-6')}>
        <StatusMark status={status} />
        <ThreadTitleInput
          title={title}
          className="h-8 px-2 py-0 pointer-coarse:h-11"
          onCommit={(newTitle) => {
            // Closes the field first, then hands over the new title. The row itself keeps no copy
            // of it and shows the title from the thread again.
            endRenaming();
            actions.rename(thread, newTitle);
          }}
          onCancel={endRenaming}
        />
      </div>
    );

  const openMenu = (event: KeyboardEvent | MouseEvent) => {
    // Keeps the browser's own context menu from opening over this one.
    event.preventDefault();
    setMenuOpen(true);
  };
  // False for an idle thread, which therefore gets no tooltip detail and no hidden text. A thread
  // with the status "attention" uses the key ending in "status.attention".
  const statusText = status !== 'idle' && t(`ui2.shell.sidebar.status.${status}`);
  return (
    <div className="group/row relative mb-px">
      <Link
        ref={link}
        to={thread.path}
        aria-current={active ? 'page' : undefined}
        aria-keyshortcuts="Shift+F10"
        data-nested={nested || undefined}
        data-archived={thread.archived || undefined}
        data-tooltip={title}
        data-tooltip-detail={statusText || undefined}
        className={cn(
          'vl-row',
          nested && 'pl-8',
          'group-focus-within/row:pr-8 group-hover/row:pr-8 data-archived:text-muted pointer-coarse:pr-12!',
          menuOpen && 'bg-ink/5 pr-8',
        )}
        onContextMenu={openMenu}
        onKeyDown={(event) => opensMenu(event) && openMenu(event)}
      >
        <span className="min-w-0 flex-1 truncate">{title}</span>
        <StatusMark status={status} />
        {statusText && <span className="sr-only">{statusText}</span>}
      </Link>
      <span className="vl-row-actions">
        <ThreadRowMenu
          thread={thread}
          actions={actions}
          open={menuOpen}
          onOpenChange={setMenuOpen}
          onRename={() => setRenaming(true)}
          onLeave={() => link.current?.focus()}
        />
      </span>
    </div>
  );
}
