import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { openBesidePage } from '#features/assistant/reviewPane.ts';
import { snapshotApi } from '#features/projects/api.ts';
import { FileText } from '#features/projects/files/FileText.tsx';
import { loadFile } from '#transport/calls/loadFile.ts';
import { useProjectFile } from '#features/projects/files/useProjectFile.ts';
import type { ReviewedFile } from '#features/projects/records.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { DownloadIcon, XIcon } from '#ui/icons/icons.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { FileBrowser, type FileFolder } from './FileBrowser.tsx';
import type { useOpenFolder } from './useOpenFolder.ts';

interface FilePaneProps {
  opened: ReviewedFile;
  onClose: () => void;
}

/** Shows the file that the user has opened from the list. */
function FilePane({ opened, onClose }: FilePaneProps) {
  const { t } = useTranslation();
  const { projectId, path, versionId } = opened;
  const { file } = useProjectFile(opened);
  const { saving, change } = useProjectChanges();
  const name = stripBidiMarks(path.split('/').at(-1)!);

  const download = (version: string) =>
    change({
      async work() {
        const { download_url } = await snapshotApi.getSnapshotFileDownload(projectId!, version);
        await saveFile(await loadFile(download_url), name);
      },
      failed: 'projects.files.failures.other',
    });

  const label = t('projects.cloud.download');
  const close = t('projects.files.closePreview');
  return (
    <section
      aria-label={name}
      // Keep the file in view while the user scrolls a long list.
      className="flex min-w-0 flex-col gap-4 md:sticky md:top-0 md:max-h-[calc(100dvh-6rem)] md:self-start md:overflow-y-auto md:border-l md:border-line md:pl-6"
    >
      <header className="flex items-center gap-2">
        <h2 className="min-w-0 flex-1 truncate font-medium" data-tooltip={path}>
          {name}
        </h2>
        {file.value?.extracted && <Badge>{t('projects.files.extracted')}</Badge>}
        {versionId && (
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label={label}
            tooltip
            loading={saving}
            onClick={() => void download(versionId)}
          >
            <DownloadIcon size={16} />
          </Button>
        )}
        <Button variant="ghost" size="icon-sm" aria-label={close} tooltip onClick={onClose}>
          <XIcon size={16} />
        </Button>
      </header>
      <FileText path={path} file={file} />
    </section>
  );
}

interface ProjectFolderProps {
  projectId: string;
  source: ReviewedFile['source'];
  /** The name of the top folder. */
  root: string;
  folder: FileFolder &
    ReturnType<typeof useOpenFolder> & { versionOf?: (path: string) => string | undefined };
  failure: string;
}

/** Lists the project's files in the cloud or on this computer, and opens the file that the user selects. */
export function ProjectFolder({ projectId, source, folder, ...browser }: ProjectFolderProps) {
  const { openPath, openFile } = folder;
  const fileAt = (path: string): ReviewedFile => ({
    projectId,
    path,
    source,
    versionId: folder.versionOf?.(path),
  });

  function show(path: string): void {
    const isBeside = source === 'local' && openBesidePage({ kind: 'file', ...fileAt(path) });
    if (!isBeside) openFile(path);
  }
  return (
    <FileBrowser
      {...browser}
      namesRoot={source === 'local'}
      folder={folder}
      openPath={openPath}
      onOpenFile={show}
      preview={
        openPath !== undefined && (
          <FilePane opened={fileAt(openPath)} onClose={() => openFile(undefined)} />
        )
      }
    />
  );
}
