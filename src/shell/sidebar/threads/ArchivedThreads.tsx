/*
 * Renders a toggle with the number of archived threads and, while it is open, their rows. The open
 * state follows the active thread until the user clicks the toggle; from then on the user's choice
 * holds.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { OpenChevron } from '../OpenChevron.tsx';
import { SidebarThreadRows, type ThreadRowsProps } from './SidebarThreadRows.tsx';

/** Lists the archived threads. The list is collapsed at first, unless the page shows one of them. */
export function ArchivedThreads({ threads, actions, nested = false }: ThreadRowsProps) {
  const { t } = useTranslation();
  // Undefined means that the user hasn't chosen yet, which is different from false.
  const [chosen, choose] = useState<boolean>();
  if (threads.length === 0) return null;
  // With an active thread in the list and no choice, this is true. The first click then stores
  // false, and the list stays closed although the thread is still active.
  const open = chosen ?? threads.some(({ active }) => active);
  return (
    <li>
      <button
        type="button"
        aria-expanded={open}
        className={cn('vl-row gap-1.5 text-muted', nested && 'pl-8')}
        onClick={() => choose(!open)}
      >
        <OpenChevron open={open} />
        <span className="min-w-0 truncate">{t('ui2.threadView.manage.archivedSection')}</span>
        <span className="text-xs text-faint tabular-nums">{threads.length}</span>
      </button>
      {open && (
        <ul>
          <SidebarThreadRows threads={threads} actions={actions} nested={nested} />
        </ul>
      )}
    </li>
  );
}
