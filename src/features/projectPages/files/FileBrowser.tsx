/*
 * Renders one folder of a project as a windowed list, with breadcrumbs above it and an optional
 * preview beside it. It holds no state of its own: the caller supplies the current path, the
 * loaded entries and the callbacks. Activating a row goes up through `onOpen` to the browser,
 * which opens a folder in place through `folder.open` and passes a file's path to `onOpenFile`.
 */
import type { ReactNode } from 'react';
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import type { ProjectFileEntry } from '#features/projects/files/listSnapshotDirectory.ts';
import { projectFileIcon } from '#features/projects/files/projectFileIcon.ts';
import { formatDateTime, formatShortDate } from '#i18n/dates.ts';
import { formatBytes } from '#i18n/formatBytes.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ListRow } from '#ui/common/ListRow.tsx';
import type { IconComponent } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import type { Loaded } from '#ui/status/useLoaded.ts';
import { FolderCrumbs } from './FolderCrumbs.tsx';

export interface FileFolder {
  /**
   * Empty for the top folder. Otherwise the names are joined by slashes, as in `docs/plans`.
   */
  path: string;
  open: (path: string) => void;
  /**
   * Only the parts that `LoadedView` needs to show the list, an error or a retry, so callers can
   * pass something smaller than a full `Loaded`.
   */
  entries: Pick<Loaded<ProjectFileEntry[]>, 'value' | 'error' | 'reload'>;
}

interface FileBrowserProps {
  /** The name of the top folder. */
  root: string;
  /** Whether the path is also shown while the top folder is open. */
  namesRoot?: boolean;
  folder: FileFolder;
  failure: string;
  /** The path of the file that is open beside the list. */
  openPath?: string;
  onOpenFile: (path: string) => void;
  preview?: ReactNode;
}

/** Lists the content of a folder, with a preview of the open file beside the list. */
export function FileBrowser({
  root,
  namesRoot,
  folder,
  failure,
  openPath,
  onOpenFile,
  preview,
}: FileBrowserProps) {
  const { t } = useTranslation();
  // At the top folder the path is empty, so the breadcrumbs appear there only with `namesRoot`,
  // and the list takes its label from `root` instead.
  const { path, open, entries } = folder;
  return (
    <div className="flex flex-col gap-3">
      {(path || namesRoot) && <FolderCrumbs root={root} path={path} onOpen={open} />}
      <div
        className={preview ? 'grid gap-6 md:grid-cols-[minmax(0,2fr)_minmax(0,3fr)]' : undefined}
      >
        {/* On small screens, show only the preview. */}
        <div className={preview ? 'max-md:hidden' : undefined}>
          <LoadedView loaded={entries} variant="inline" message={failure}>
            {(files) =>
              files.length === 0 ? (
                <p className="py-6 text-center text-sm text-muted">{t('projects.files.empty')}</p>
              ) : (
                <FileList
                  key={path}
                  label={path || root}
                  files={files}
                  openPath={openPath}
                  isNarrow={Boolean(preview)}
                  onOpen={(file) => (file.isDir ? open(file.path) : onOpenFile(file.path))}
                />
              )
            }
          </LoadedView>
        </div>
        {preview}
      </div>
    </div>
  );
}

/** Height in pixels, with the gap to the next row. */
const rowHeight = 50;

interface FileListProps {
  label: string;
  files: ProjectFileEntry[];
  openPath?: string;
  isNarrow: boolean;
  onOpen: (file: ProjectFileEntry) => void;
}

/**
 * The browser keys this list by folder path, so opening another folder mounts a new list and no
 * state, such as a scroll position, carries over. Key presses bubble up from the rows to the one
 * handler on the wrapper.
 */
const FileList = ({ label, files, openPath, isNarrow, onOpen }: FileListProps) => (
  // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- the keys come from its rows
  <div onKeyDown={(event) => handleListKeyNav(event)}>
    <WindowedList
      label={label}
      items={files}
      itemKey={({ path }) => path}
      expectedHeight={rowHeight}
      renderItem={(file) => (
        <FileRow
          file={file}
          icon={projectFileIcon(file.path, file.isDir)}
          isOpen={file.path === openPath}
          isNarrow={isNarrow}
          onOpen={() => onOpen(file)}
        />
      )}
    />
  </div>
);

interface FileRowProps {
  file: ProjectFileEntry;
  icon: IconComponent;
  /**
   * True for the file shown in the preview. The paths must match exactly.
   */
  isOpen: boolean;
  /**
   * Set while a preview takes up part of the width. The row then drops its size and date and keeps
   * the icon and name.
   */
  isNarrow: boolean;
  onOpen: () => void;
}

function FileRow({ file, icon: Icon, isOpen, isNarrow, onOpen }: FileRowProps) {
  const { t } = useTranslation();
  // Folders show no size. A `modifiedAt` of 0 counts as no date; without that check the row would
  // show a day around the start of 1970.
  const { path, isDir, sizeBytes, modifiedAt } = file;
  // Splitting always gives at least one part, so the last one exists: `docs/plan.md` gives
  // `plan.md`. Bidi marks are removed because they can make a name display in a different order
  // than it is stored.
  const name = stripBidiMarks(path.split('/').at(-1)!);
  return (
    <ListRow
      inWindow
      leading={<Icon size={18} />}
      title={<span data-tooltip={name}>{name}</span>}
      meta={
        !isNarrow && (
          <span className="flex gap-4">
            {!isDir && formatBytes(sizeBytes)}
            {modifiedAt > 0 && (
              <time
                dateTime={new Date(modifiedAt).toISOString()}
                data-tooltip={t('projects.polish.modified', { date: formatDateTime(modifiedAt) })}
                className="min-w-20 text-end whitespace-nowrap max-sm:hidden"
              >
                {formatShortDate(modifiedAt)}
              </time>
            )}
          </span>
        )
      }
      selected={isOpen}
      onOpen={onOpen}
    />
  );
}
