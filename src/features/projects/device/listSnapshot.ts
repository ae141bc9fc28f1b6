import type { snapshotApi } from '../api.ts';
import type { SnapshotFileRecord } from '../snapshotRecords.ts';

/** Its message is for the user. */
export class SnapshotSyncError extends Error {
  override name = 'SnapshotSyncError';
}

type Listing = Pick<typeof snapshotApi, 'listSnapshotFiles'>;

const mostAttempts = 3;

/** Nothing where the files changed under the reading. */
async function listOnce(api: Listing, projectId: string) {
  const files = new Map<string, SnapshotFileRecord>();
  let revision: number | undefined;
  let token: string | undefined;
  for (;;) {
    const page = await api.listSnapshotFiles(projectId, token);
    revision ??= page.state.revision;
    if (page.state.revision !== revision) return undefined;
    for (const file of page.files) files.set(file.path, file);
    token = page.next_page_token;
    if (!token) return { files, state: page.state };
  }
}

/** The files of a project in the cloud, all as they were at one moment. */
export async function listSnapshotConsistently(api: Listing, projectId: string) {
  for (let attempt = 0; attempt < mostAttempts; attempt += 1) {
    const listed = await listOnce(api, projectId);
    if (listed) return listed;
  }
  throw new SnapshotSyncError('云端存档正在被其他设备修改，请稍后再同步');
}
