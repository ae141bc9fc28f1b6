import { type CloudListing, listCloudFiles } from '../files/listCloudFiles.ts';
import { SnapshotSyncError } from './syncReport.ts';

const mostAttempts = 3;

/** The files of a project in the cloud, all as they were at one moment. */
export async function listSnapshotConsistently(api: CloudListing, projectId: string) {
  for (let attempt = 0; attempt < mostAttempts; attempt += 1) {
    const { files, state, isChanged } = await listCloudFiles(projectId, api);
    if (!isChanged) return { files: new Map(files.map((file) => [file.path, file])), state };
  }
  throw new SnapshotSyncError('projects.cloud.changing');
}
