import { useMemo, useState } from 'react';
import { snapshotApi } from '#features/projects/api.ts';
import { listSnapshotDirectory } from '#features/projects/files/listSnapshotDirectory.ts';
import type { SnapshotFileRecord } from '#features/projects/snapshotRecords.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

async function listAllFiles(projectId: string) {
  const files: SnapshotFileRecord[] = [];
  for (let token = ''; ;) {
    const page = await snapshotApi.listSnapshotFiles(projectId, token);
    files.push(...page.files);
    token = page.next_page_token;
    if (!token) return { files, state: page.state };
  }
}

/** The project's copy in the cloud, and the folder of it that is open. */
export function useCloudFolder(projectId: string) {
  const { value: listing, error, reload } = useLoaded(projectId, () => listAllFiles(projectId));
  const [path, open] = useState('');
  const value = useMemo(
    () => listing && listSnapshotDirectory(listing.files, path),
    [listing, path],
  );
  return { listing, path, open, entries: { value, error, reload } };
}
