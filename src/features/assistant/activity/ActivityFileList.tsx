/*
 * Renders the paths of one step as a wrapping row of chips, each with a short name and the full
 * path as tooltip. A chip becomes a button that opens the local file beside the page if the
 * desktop store reports `available`, a project is known and the step didn't list folders.
 * Otherwise it is plain text, and outside the desktop application a hint follows the chips.
 */
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { FileTextIcon, FolderIcon } from '#ui/icons/icons.ts';
import { openBesidePage } from '../reviewPane.ts';
import type { FileToolKind } from './toolSteps.ts';

/**
 * Maps the kind of step to the last part of the translation key for the list's accessible name.
 */
const labels = { read: 'files', list: 'listed', search: 'matched' } as const;

interface ActivityFileListProps {
  kind: FileToolKind;
  /**
   * Used as React keys, so no path may occur twice.
   */
  paths: string[];
  projectId?: string;
}

/** Shows the files that a step of the assistant worked on. In the desktop application, the user can open them. */
export function ActivityFileList({ kind, paths, projectId }: ActivityFileListProps) {
  const { t } = useTranslation();
  const onDesktop = useDesktopProjectStore(({ available }) => available);
  const Icon = kind === 'list' ? FolderIcon : FileTextIcon;
  // Takes the last part that isn't empty, so `src/app/main.ts` gives `main.ts` and `src/app/`
  // gives `app`. A path of slashes alone has no such part and is shown as it is.
  const nameOf = (path: string) =>
    path === '.' ? t('ui2.threadView.activity.root') : (path.split('/').findLast(Boolean) ?? path);
  const look = 'inline-flex max-w-full items-center gap-1 rounded-sm bg-surface px-1.5 py-0.5';

  return (
    <ul
      aria-label={t(`ui2.threadView.activity.${labels[kind]}`)}
      className="mt-1 flex flex-wrap gap-1 text-xs text-muted"
    >
      {paths.map((path) => {
        const name = nameOf(path);
        const content = (
          <>
            <Icon size={12} className="shrink-0" />
            <span className="truncate">{name}</span>
          </>
        );
        return (
          <li key={path} data-tooltip={path} className="max-w-full">
            {onDesktop && projectId && kind !== 'list' ? (
              <button
                type="button"
                aria-label={t('ui2.threadView.activity.openFile', { name })}
                className={`${look} hover:text-ink`}
                onClick={() => openBesidePage({ kind: 'file', path, projectId, source: 'local' })}
              >
                {content}
              </button>
            ) : (
              <span className={look}>{content}</span>
            )}
          </li>
        );
      })}
      {!onDesktop && kind !== 'list' && (
        <li className="py-0.5 text-faint">{t('ui2.threadView.activity.desktopOnly')}</li>
      )}
    </ul>
  );
}
