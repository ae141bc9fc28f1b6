/*
 * Keeps the state behind one project's file tree in the sidebar. Listings live in the store from
 * createProjectFiles and the expanded folders in React state, while the open file is worked out
 * from the review pane or the URL and isn't stored here. Expanding a folder loads its listing, and
 * opening a file changes one of those two places, from which the selection follows.
 */
import { useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import type { ReviewItem } from '#shell/layout/reviewItems.ts';
import { openInShellReview, useShellLayoutStore } from '#shell/layout/shellLayoutStore.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { createProjectFiles, type FileSource } from './projectFiles.ts';

export type ProjectFileTreeModel = ReturnType<typeof useProjectFileTree>;

/** Returns the path of the open file, whether it is in the review pane or on the page. */
function useOpenFile(projectId: string, source: FileSource): string | undefined {
  const { pathname, search } = useLocation();
  const shown = useShellLayoutStore(({ reviewOpen, reviewItems, reviewActiveId }) =>
    reviewOpen ? reviewItems.find(({ id }) => id === reviewActiveId) : undefined,
  );
  const isOurs = (item?: ReviewItem) =>
    item?.kind === 'file' && item.projectId === projectId && item.source === source;
  // The review pane goes first: while it shows a file of this project and source, the URL isn't
  // consulted.
  if (isOurs(shown)) return (shown as Extract<ReviewItem, { kind: 'file' }>).path;
  const query = new URLSearchParams(search);
  return pathname === appRoutes.project(projectId, 'files') && query.get('source') === source
    ? (query.get('file') ?? undefined)
    : undefined;
}

/** Returns the state of a project's file tree, and its actions. */
export function useProjectFileTree(projectId: string, source: FileSource, enabled: boolean) {
  const navigate = useNavigate();
  // Made once per mount, so a different project or source needs a new mount to get its own store.
  const [files] = useState(() => createProjectFiles(projectId, source));
  const [expanded, setExpanded] = useState<string[]>([]);
  const selected = useOpenFile(projectId, source);
  // The effect returns files.clear as its cleanup, so it runs at unmount, not at mount.
  useEffect(() => files.clear, [files]);
  useEffect(() => {
    if (enabled) void files.load('');
  }, [files, enabled]);
  useRevalidation(files.refresh);

  return {
    source,
    expanded,
    selected,
    useDirectory: files.useDirectory,
    toggle(path: string) {
      // Collapsing removes just this path: with ['src', 'src/ui'], closing 'src' leaves
      // ['src/ui'], so the subfolder is still expanded when 'src' opens again.
      const open = expanded.includes(path);
      setExpanded(open ? expanded.filter((other) => other !== path) : [...expanded, path]);
      if (!open) void files.load(path);
    },
    loadMore: (path: string) => void files.load(path, 'next'),
    retry: (path: string) => files.load(path, 'firstAgain'),
    refresh() {
      files.clear();
      setExpanded([]);
      void files.load('', 'firstAgain');
    },
    openFile(path: string) {
      const versionId = files.versionOf(path);
      // If the review pane doesn't take the file, it opens by URL, with the same source and file
      // parameters that useOpenFile reads.
      if (!openInShellReview({ kind: 'file', projectId, path, source, versionId })) {
        const query = new URLSearchParams({ source, file: path });
        void navigate(`${appRoutes.project(projectId, 'files')}?${query}`);
      }
      useShellLayoutStore.getState().setSidebarOverlay(false);
    },
    settings: () => void navigate(appRoutes.project(projectId, 'settings')),
  };
}
