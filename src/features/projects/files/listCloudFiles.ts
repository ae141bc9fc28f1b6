import { snapshotApi } from '../api.ts';
import type { SnapshotFileRecord } from '../snapshotRecords.ts';

export type CloudListing = Pick<typeof snapshotApi, 'listSnapshotFiles'>;

/** All files of the project's copy in the cloud, how it stands, and whether it changed while they were read. */
export async function listCloudFiles(projectId: string, api: CloudListing = snapshotApi) {
  const files: SnapshotFileRecord[] = [];
  const revisions = new Set<number>();
  for (let token = ''; ;) {
    const page = await api.listSnapshotFiles(projectId, token);
    const { state } = page;
    files.push(...page.files);
    revisions.add(state.revision);
    token = page.next_page_token;
    if (!token) return { files, state, isChanged: revisions.size > 1 };
  }
}
