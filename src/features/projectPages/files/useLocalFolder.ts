import type { ProjectBinding } from '#features/projects/device/folderContract.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { localToolFailureKey } from '#features/projects/failures.ts';
import { LocalFileFailure } from '#features/projects/files/readProjectFile.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useOpenFolder } from './useOpenFolder.ts';

const mostShown = 1000;

async function listFolder(projectId: string, path: string) {
  const request = { path, depth: 1, limit: mostShown };
  const outcome = await getProjectsBridge()!.listFiles(projectId, request);
  if (!outcome.ok) throw new LocalFileFailure(localToolFailureKey(outcome.failure));
  return outcome.entries;
}

/**
 * Returns the content of the open folder within the project's folder on this computer. Without a binding, `entries`
 * stays empty.
 */
export function useLocalFolder(projectId: string, binding?: ProjectBinding) {
  const folder = useOpenFolder();
  const entries = useLoaded(binding && `${binding.boundAt} ${folder.path}`, () =>
    listFolder(projectId, folder.path),
  );
  // The user may have changed files with another program before returning to this page.
  useRevalidation(async () => binding && entries.refresh());
  return { ...folder, entries };
}
