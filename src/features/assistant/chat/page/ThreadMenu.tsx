/*
 * Shows the menu of a thread and passes each choice to its owner through callbacks, except for the
 * settings, which it opens itself. Entries are disabled by state: renaming and archiving need a
 * stored thread, while archiving and deleting must wait until the thread isn't busy.
 */
import { useRef } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { MoreMenu } from '#ui/common/MoreMenu.tsx';
import {
  ArchiveIcon,
  ArchiveRestoreIcon,
  CopyIcon,
  PencilIcon,
  SettingsIcon,
  TrashIcon,
} from '#ui/icons/icons.ts';
import { formatShortcut } from '../shortcuts.ts';

interface ThreadMenuProps {
  archived: boolean;
  /** Set while a question is being prepared or answered. */
  busy: boolean;
  /** Set when the service has created the thread. */
  isStored: boolean;
  hasSettings: boolean;
  /**
   * Called on each render of this component, so the copy entry is as current as the last render.
   */
  canCopy: () => boolean;
  onCopy: () => void;
  onRename: () => void;
  onArchive: () => void;
  /**
   * Also available for a thread that isn't stored, such as one whose first question failed.
   */
  onRemove: () => void;
}

/** Shows a menu with the actions for the active thread. */
export function ThreadMenu(thread: ThreadMenuProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // Carries the choice from the menu entry to the closing of the menu. A ref is enough, because
  // nothing on screen depends on it.
  const shouldRename = useRef(false);
  const { archived, busy, isStored } = thread;

  /** Starts renaming only after the menu has closed, because the closing menu moves the focus to its button. */
  function leave(event: Event) {
    // After any other entry, or after Escape, the menu keeps its usual behavior and gives the
    // focus back to its button.
    if (!shouldRename.current) return;
    // Reset at once, or the next closing of the menu would start renaming again.
    shouldRename.current = false;
    // Keeps the focus from returning to the menu's button, which would take it from the title's
    // text field.
    event.preventDefault();
    thread.onRename();
  }

  return (
    <MoreMenu label={t('ui2.threadView.header.menu')} iconSize={18} onCloseAutoFocus={leave}>
      <DropdownMenu.Item disabled={!thread.canCopy()} onSelect={thread.onCopy}>
        <CopyIcon />
        {t('ui2.threadView.header.copyLast')}
        <kbd className="ml-auto pl-4 text-xs text-faint">{formatShortcut('Mod+Shift+C')}</kbd>
      </DropdownMenu.Item>
      <DropdownMenu.Item disabled={!isStored} onSelect={() => void (shouldRename.current = true)}>
        <PencilIcon />
        {t('ui2.threadView.manage.rename')}
      </DropdownMenu.Item>
      <DropdownMenu.Item disabled={!isStored || busy} onSelect={thread.onArchive}>
        {archived ? <ArchiveRestoreIcon /> : <ArchiveIcon />}
        {t(archived ? 'ui2.threadView.manage.unarchive' : 'ui2.threadView.manage.archive')}
      </DropdownMenu.Item>
      {thread.hasSettings && (
        <DropdownMenu.Item onSelect={() => void navigate(appRoutes.assistantSettings)}>
          <SettingsIcon />
          {t('ui2.threadView.header.settings')}
        </DropdownMenu.Item>
      )}
      <DropdownMenu.Separator />
      <DropdownMenu.Item danger disabled={busy} onSelect={thread.onRemove}>
        <TrashIcon />
        {t('ui2.threadView.header.delete')}
      </DropdownMenu.Item>
    </MoreMenu>
  );
}
