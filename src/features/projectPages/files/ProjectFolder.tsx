import { useState } from 'react';
import { openBesidePage } from '#features/assistant/reviewPane.ts';
import type { ReviewedFile } from '#features/projects/records.ts';
import { FileBrowser, type FileFolder } from './FileBrowser.tsx';
import { FilePane } from './FilePane.tsx';

interface ProjectFolderProps {
  projectId: string;
  source: ReviewedFile['source'];
  /** What the outermost folder is called. */
  root: string;
  folder: FileFolder & { versionOf?: (path: string) => string | undefined };
  failure: string;
}

/** The files of a project from one source, and the one that the user reads. */
export function ProjectFolder({ projectId, source, folder, ...browser }: ProjectFolderProps) {
  const [path, setPath] = useState<string>();
  const fileAt = (wanted: string): ReviewedFile => ({
    projectId,
    path: wanted,
    source,
    versionId: folder.versionOf?.(wanted),
  });

  function openFile(wanted: string): void {
    const isBeside = source === 'local' && openBesidePage({ kind: 'file', ...fileAt(wanted) });
    if (!isBeside) setPath(wanted);
  }
  function openFolder(wanted: string): void {
    setPath(undefined);
    folder.open(wanted);
  }
  return (
    <FileBrowser
      {...browser}
      folder={{ ...folder, open: openFolder }}
      openPath={path}
      onOpenFile={openFile}
      preview={
        path !== undefined && <FilePane opened={fileAt(path)} onClose={() => setPath(undefined)} />
      }
    />
  );
}
