import { type CloudListing, listCloudFiles } from '../files/listCloudFiles.ts';
import { SnapshotSyncError } from './syncReport.ts';

const mostAttempts = 3;

/**
 * Returns all files of a project in the cloud. If the files change while the pages of the list are loaded, starts
 * again.
 */
export async function listSnapshotConsistently(api: CloudListing, projectId: string) {
  for (let attempt = 0; attempt < mostAttempts; attempt += 1) {
    const { files, state, isChanged } = await listCloudFiles(projectId, api);
    if (!isChanged) return { files: new Map(files.map((file) => [file.path, file])), state };
  }
  throw new SnapshotSyncError('projects.cloud.changing');
}
