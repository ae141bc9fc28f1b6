import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';

/** Ids of the users who have bound the project folders, by project id. Several people may use this computer. */
const owners = storedRecord(
  'vorlane.folderOwners',
  (stored) => (isRecord(stored) ? stored : {}) as Record<string, number | undefined>,
);

export const isOwnFolder = (projectId: string): boolean =>
  owners.read()[projectId] === accessTokenUserId();

/**
 * Returns the folders of the current user. Folders from earlier versions have no stored owner, and belong to the
 * signed-in user.
 */
export async function ownBindings(bridge: ProjectsBridge): Promise<ProjectBinding[]> {
  const bindings = await bridge.bindings();
  const ownerIds = owners.read();
  const userId = accessTokenUserId();
  return bindings.filter(
    ({ projectId }) => (ownerIds[projectId] ?? accessTokenUserId()) === userId,
  );
}

export const claimFolder = (projectId: string): void =>
  owners.write({ ...owners.read(), [projectId]: accessTokenUserId() });

export function disownFolder(projectId: string): void {
  const { [projectId]: _owner, ...others } = owners.read();
  owners.write(others);
}
