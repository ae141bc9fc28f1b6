import { openBesidePage } from '#features/assistant/reviewPane.ts';
import type { ReviewedFile } from '#features/projects/records.ts';
import { FileBrowser, type FileFolder } from './FileBrowser.tsx';
import { FilePane } from './FilePane.tsx';
import type { useOpenFolder } from './useOpenFolder.ts';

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
    // Files from the cloud open in `FilePane`, because only that pane has a button to download them.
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
