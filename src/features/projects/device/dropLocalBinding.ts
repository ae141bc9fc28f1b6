import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { disownFolder, isOwnFolder } from './folderOwners.ts';
import { forgetReport } from './folderReports.ts';
import { useFolderSyncs } from './folderSyncs.ts';
import { getProjectsBridge } from './projectsBridge.ts';

function hideFolder(projectId: string): void {
  useDesktopProjectStore.getState().dropBinding(projectId);
  forgetReport(projectId);
  // Decline a sync of this folder that waits for an answer. A later answer would apply to the project's next folder.
  useFolderSyncs.getState().syncs[projectId]?.question?.answer(false);
}

/** Unbinds a project's folder. Its files stay on the disk. */
export async function dropLocalBinding(projectId: string): Promise<void> {
  await getProjectsBridge()
    ?.unbind(projectId)
    .catch(() => false);
  disownFolder(projectId);
  hideFolder(projectId);
}

/**
 * Unbinds the folder of a project to which the user has lost access. If the folder belongs to another user of this
 * computer, only hides it.
 */
export function dropRevokedFolder(projectId: string): void {
  if (isOwnFolder(projectId)) void dropLocalBinding(projectId);
  else hideFolder(projectId);
}
