/*
 * Draws the directory tree by recursion: a level lists the entries of one directory, and the row
 * of an open directory adds the level below it. A level asks the model for its directory when it
 * renders, so closed directories aren't requested from here. Clicks and arrow keys call the shared
 * model, whose changes then reach the rows through `expanded` and `selected`.
 */
import { createElement, type KeyboardEvent } from 'react';
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { projectFileIcon } from '#features/projects/files/projectFileIcon.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { FolderOpenIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { OpenChevron } from '../OpenChevron.tsx';
import type { ProjectFile } from './projectFiles.ts';
import type { ProjectFileTreeModel } from './useProjectFileTree.ts';

/** Returns the indentation of a row in pixels. It stops growing after five levels, to leave room for the names. */
const indentOf = (depth: number): number => 32 + Math.min(depth, 5) * 12;

interface RowProps {
  tree: ProjectFileTreeModel;
  file: ProjectFile;
  depth: number;
}

/**
 * Shows the last part of the path, such as `Agnes.md` for `Lenders/Agnes.md`. The tooltip and the
 * calls to the model use the full path, because names can repeat in different directories.
 */
function FileRow({ tree, file: { path, isDir }, depth }: RowProps) {
  const open = tree.expanded.includes(path);
  const icon = isDir && open ? FolderOpenIcon : projectFileIcon(path, isDir);
  const toggleByArrow = (event: KeyboardEvent) => {
    // Reacts just to the arrow that changes something: right opens a closed directory, and left
    // closes an open one. Other keys are left to the list around the rows.
    if (!isDir || event.key !== (open ? 'ArrowLeft' : 'ArrowRight')) return;
    event.preventDefault();
    tree.toggle(path);
  };
  return (
    <>
      <button
        type="button"
        data-file-row
        data-tooltip={path}
        aria-expanded={isDir ? open : undefined}
        aria-current={path === tree.selected ? 'page' : undefined}
        style={{ paddingLeft: indentOf(depth) }}
        className="vl-row h-7 gap-1.5"
        onClick={() => (isDir ? tree.toggle(path) : tree.openFile(path))}
        onKeyDown={toggleByArrow}
      >
        {isDir ? <OpenChevron open={open} /> : <span className="w-3.5 shrink-0" />}
        {createElement(icon, { size: 14, strokeWidth: 1.7, className: 'shrink-0 text-muted' })}
        <span className="min-w-0 truncate">{stripBidiMarks(path.split('/').at(-1)!)}</span>
      </button>
      {open && <ProjectFileTreeLevel tree={tree} path={path} depth={depth + 1} />}
    </>
  );
}

interface ProjectFileTreeLevelProps {
  tree: ProjectFileTreeModel;
  /** Path of the directory. Empty for the root of the project. */
  path: string;
  /**
   * Is 0 for the root and grows by one per level. From level 5 on, rows stay at 32 + 5 * 12 = 92
   * pixels.
   */
  depth: number;
  label?: string;
}

/** Shows the content of a directory. */
export function ProjectFileTreeLevel({ tree, path, depth, label }: ProjectFileTreeLevelProps) {
  const { t } = useTranslation();
  // A non-empty `next` means that the directory has more pages, and shows the button that loads
  // them.
  const { entries, loading, error, next } = tree.useDirectory(path);
  // An empty root of the cloud copy gets its own text. Empty directories below it and empty local
  // folders share the general one.
  const emptyKey =
    tree.source === 'cloud' && !path ? 'projects.cloud.never' : 'projects.files.empty';
  // The extra 20 pixels match the chevron column of 14 pixels and the gap of 6, so that notes line
  // up with the icons of the rows.
  const noteProps = {
    style: { paddingLeft: indentOf(depth) + 20 },
    className: 'py-1 text-xs text-faint',
  };
  // The entries don't depend on the other states, so they can stay visible above a loading note or
  // an error.
  return (
    <ul aria-label={label}>
      {entries.map((file) => (
        <li key={file.path}>
          <FileRow tree={tree} file={file} depth={depth} />
        </li>
      ))}
      {loading && (
        <li {...noteProps}>
          <output>{t('common.loading')}</output>
        </li>
      )}
      {error && (
        <li {...noteProps}>
          <ErrorNotice className="text-xs" message={t(error)} onRetry={() => tree.retry(path)} />
        </li>
      )}
      {!loading && !error && entries.length === 0 && <li {...noteProps}>{t(emptyKey)}</li>}
      {next && (
        <li {...noteProps}>
          <Button variant="link" size="sm" disabled={loading} onClick={() => tree.loadMore(path)}>
            {t('projects.loadMore')}
          </Button>
        </li>
      )}
    </ul>
  );
}
