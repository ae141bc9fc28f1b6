/*
 * Turns a slash-separated folder path into a row of buttons, from the top folder down to the open
 * one. Each button passes the full path of its level to `onOpen`, and the last is marked as the
 * current location.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';

interface FolderCrumbsProps {
  root: string;
  path: string;
  onOpen: (path: string) => void;
}

/** Shows the path from the top folder to the open folder, with a button for each level. */
export function FolderCrumbs({ root, path, onOpen }: FolderCrumbsProps) {
  const { t } = useTranslation();
  // Splitting an empty string would give one empty part, and so a nameless second crumb at the top
  // folder.
  const parts = path ? path.split('/') : [];
  // With the path `a/b`, the crumbs lead to an empty path, `a` and `a/b`. These paths differ, so
  // they also serve as keys.
  const folders = [
    { name: root, path: '' },
    ...parts.map((name, index) => ({ name, path: parts.slice(0, index + 1).join('/') })),
  ];
  return (
    <nav aria-label={t('projects.detail.tabs.files')}>
      <ol className="flex flex-wrap items-center gap-2 text-sm">
        {folders.map((folder, index) => (
          <li key={folder.path} className="flex min-w-0 items-center gap-2">
            {index > 0 && <ChevronRightIcon size={13} className="shrink-0 text-faint" />}
            <button
              type="button"
              className={cn(
                'vl-reach -mx-1 truncate rounded-sm px-1 py-0.5 transition-colors',
                folder.path === path ? 'font-medium text-ink' : 'text-muted hover:text-ink',
              )}
              aria-current={folder.path === path ? 'location' : undefined}
              onClick={() => onOpen(folder.path)}
            >
              {folder.name}
            </button>
          </li>
        ))}
      </ol>
    </nav>
  );
}
