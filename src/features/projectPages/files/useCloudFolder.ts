/*
 * Loads the cloud listing once for the whole project and derives the open folder's entries from
 * it. Opening another folder therefore changes only `path` and recomputes the entries, without a
 * new request.
 */
import { useMemo } from 'react';
import { listCloudFiles } from '#features/projects/files/listCloudFiles.ts';
import { listSnapshotDirectory } from '#features/projects/files/listSnapshotDirectory.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useOpenFolder } from './useOpenFolder.ts';

/** Returns the project's files in the cloud, with the content of the open folder. */
export function useCloudFolder(projectId: string) {
  const cloud = useLoaded(projectId, () => listCloudFiles(projectId));
  const { value: listing, error, reload } = cloud;
  useRevalidation(cloud.refresh);
  const folder = useOpenFolder();
  const { path } = folder;
  const value = useMemo(
    () => listing && listSnapshotDirectory(listing.files, path),
    [listing, path],
  );
  return {
    ...folder,
    listing,
    entries: { value, error, reload },
    // Searches the whole listing by exact path, not just the open folder. Gives undefined until
    // the listing has loaded.
    versionOf: (wantedPath: string) =>
      listing?.files.find((file) => file.path === wantedPath)?.version_id,
  };
}
