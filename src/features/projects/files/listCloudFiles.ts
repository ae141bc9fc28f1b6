import { withCursorCheck, collectAllPages } from '#transport/calls/pages.ts';
import { snapshotApi } from '../api.ts';
import type { SnapshotStateRecord } from '../snapshotRecords.ts';

export type CloudListing = Pick<typeof snapshotApi, 'listSnapshotFiles'>;

/** All files of the project's copy in the cloud, how it stands, and whether it changed while they were read. */
export async function listCloudFiles(projectId: string, api: CloudListing = snapshotApi) {
  const states: SnapshotStateRecord[] = [];
  const readPage = async (token?: string) => {
    const page = await api.listSnapshotFiles(projectId, token);
    states.push(page.state);
    return page;
  };
  // A part of the list must not pass for the whole: what it lacks would be deleted.
  const files = await collectAllPages(withCursorCheck(readPage));
  const isChanged = states.some(({ revision }) => revision !== states[0]!.revision);
  return { files, state: states.at(-1)!, isChanged };
}
