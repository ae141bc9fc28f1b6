import type { ReactNode } from 'react';
import type { ProjectFileEntry } from '#features/projects/files/listSnapshotDirectory.ts';
import { projectFileIcon } from '#features/projects/files/projectFileIcon.ts';
import { formatDateTime, formatShortDate } from '#texts/dates.ts';
import { formatBytes } from '#texts/formatBytes.ts';
import { useTranslation } from '#texts/texts.ts';
import { List } from '#ui/common/List.tsx';
import { ListRow } from '#ui/common/ListRow.tsx';
import type { IconComponent } from '#ui/icons/icons.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import type { Loaded } from '#ui/status/useLoaded.ts';
import { FolderCrumbs } from './FolderCrumbs.tsx';

interface FileBrowserProps {
  /** What the outermost folder is called. */
  root: string;
  folder: {
    path: string;
    open: (path: string) => void;
    entries: Pick<Loaded<ProjectFileEntry[]>, 'value' | 'error' | 'reload'>;
  };
  failure: string;
  /** The file that is shown beside the list. */
  openPath?: string;
  onOpenFile: (path: string) => void;
  preview?: ReactNode;
}

/** A folder of a project, and beside it the file that is open. */
export function FileBrowser({
  root,
  folder,
  failure,
  openPath,
  onOpenFile,
  preview,
}: FileBrowserProps) {
  const { t } = useTranslation();
  const { path, open, entries } = folder;
  return (
    <div className="flex flex-col gap-3">
      <FolderCrumbs root={root} path={path} onOpen={open} />
      <div
        className={preview ? 'grid gap-6 md:grid-cols-[minmax(0,2fr)_minmax(0,3fr)]' : undefined}
      >
        {/* A phone has room for one of the two. */}
        <div className={preview ? 'max-md:hidden' : undefined}>
          <LoadedView loaded={entries} variant="inline" message={failure}>
            {(files) =>
              files.length === 0 ? (
                <p className="py-6 text-center text-sm text-muted">{t('projects.files.empty')}</p>
              ) : (
                <List label={path || root}>
                  {files.map((file) => (
                    <FileRow
                      key={file.path}
                      file={file}
                      icon={projectFileIcon(file.path, file.isDir)}
                      isOpen={file.path === openPath}
                      isNarrow={preview !== undefined}
                      onOpen={() => (file.isDir ? open(file.path) : onOpenFile(file.path))}
                    />
                  ))}
                </List>
              )
            }
          </LoadedView>
        </div>
        {preview}
      </div>
    </div>
  );
}

interface FileRowProps {
  file: ProjectFileEntry;
  icon: IconComponent;
  isOpen: boolean;
  isNarrow: boolean;
  onOpen: () => void;
}

function FileRow({ file, icon: Icon, isOpen, isNarrow, onOpen }: FileRowProps) {
  const { t } = useTranslation();
  const { path, isDir, sizeBytes, modifiedAt } = file;
  const name = path.split('/').at(-1)!;
  return (
    <ListRow
      leading={<Icon size={18} />}
      title={<span title={name}>{name}</span>}
      meta={
        !isNarrow && (
          <span className="flex gap-4">
            {!isDir && formatBytes(sizeBytes)}
            {modifiedAt > 0 && (
              <time
                dateTime={new Date(modifiedAt).toISOString()}
                title={t('projects.polish.modified', { date: formatDateTime(modifiedAt) })}
                className="w-20 text-end max-sm:hidden"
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
