import { withCursorCheck, collectAllPages } from '#transport/calls/pages.ts';
import { snapshotApi } from '../api.ts';
import type { SnapshotStateRecord } from '../snapshotRecords.ts';

export type CloudListing = Pick<typeof snapshotApi, 'listSnapshotFiles'>;

/**
 * Returns all files of a project in the cloud. `isChanged` is set if the files have changed while the pages of the list
 * were loaded.
 */
export async function listCloudFiles(projectId: string, api: CloudListing = snapshotApi) {
  const states: SnapshotStateRecord[] = [];
  const readPage = async (token?: string) => {
    const page = await api.listSnapshotFiles(projectId, token);
    states.push(page.state);
    return page;
  };
  // Throw an error if the list is incomplete. Otherwise a sync would delete the missing files on this computer.
  const files = await collectAllPages(withCursorCheck(readPage));
  const isChanged = states.some(({ revision }) => revision !== states[0]!.revision);
  return { files, state: states.at(-1)!, isChanged };
}
