import { snapshotApi } from '../api.ts';
import type { SnapshotFileRecord } from '../snapshotRecords.ts';

/** All files of the project's copy in the cloud, and how it stands. */
export async function listCloudFiles(projectId: string) {
  const files: SnapshotFileRecord[] = [];
  for (let token = ''; ;) {
    const page = await snapshotApi.listSnapshotFiles(projectId, token);
    files.push(...page.files);
    token = page.next_page_token;
    if (!token) return { files, state: page.state };
  }
}
