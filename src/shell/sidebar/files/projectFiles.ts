import { useMemo } from 'react';
import { snapshotApi } from '#features/projects/api.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { localToolFailureKey } from '#features/projects/failures.ts';
import { listSnapshotDirectory } from '#features/projects/files/listSnapshotDirectory.ts';
import type { SnapshotFileRecord } from '#features/projects/snapshotRecords.ts';
import {
  createDirectoryListing,
  type DirectoryState,
  ListingFailure,
  type WantedPage,
} from './directoryListing.ts';

export type FileSource = 'local' | 'cloud';

export interface ProjectFile {
  path: string;
  isDir: boolean;
}

/** The files of a project, listed by directory. */
export interface ProjectFiles {
  useDirectory(path: string): DirectoryState<ProjectFile>;
  load(path: string, wanted?: WantedPage): Promise<void>;
  /** Loads again what was already loaded, because other users may have changed the files. */
  refresh(): Promise<void>;
  /** Removes everything that was loaded. */
  clear(): void;
  /** Returns the version of a file, or undefined if these files have no versions. */
  versionOf(path: string): string | undefined;
}

const pageSize = 100;
const failedKey = 'projects.files.loadFailed';

/** Lists the project's folder on this computer. */
function localFiles(projectId: string): ProjectFiles {
  const listing = createDirectoryListing<ProjectFile>(async (path, pageToken) => {
    const request = { path, depth: 1, limit: pageSize, pageToken };
    const outcome = await getProjectsBridge()!.listFiles(projectId, request);
    if (outcome.ok) return { entries: outcome.entries, next: outcome.nextPageToken };
    throw new ListingFailure(localToolFailureKey(outcome.failure));
  }, failedKey);
  return { ...listing, versionOf: () => undefined };
}

/**
 * Lists the project's copy in the cloud. The service returns the files of all directories in one list, so opening a
 * directory needs no request.
 */
function cloudFiles(projectId: string): ProjectFiles {
  const listing = createDirectoryListing<SnapshotFileRecord>(async (_, pageToken) => {
    const { items, next_page_token } = await snapshotApi.listSnapshotFiles(projectId, pageToken);
    return { entries: items, next: next_page_token };
  }, 'projects.cloud.loadFailed');
  return {
    useDirectory(path) {
      const all = listing.useDirectory('');
      const entries = useMemo(() => listSnapshotDirectory(all.entries, path), [all.entries, path]);
      return { ...all, entries, next: path ? '' : all.next };
    },
    load: (_, page) => listing.load('', page),
    refresh: listing.refresh,
    clear: listing.clear,
    versionOf: (path) => listing.read('').entries.find((file) => file.path === path)?.version_id,
  };
}

export const createProjectFiles = (projectId: string, source: FileSource): ProjectFiles =>
  source === 'local' ? localFiles(projectId) : cloudFiles(projectId);
