import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { currentUserId } from '#transport/session/currentUser.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';

/** Who has connected the folder of each project. Several people may sign in on one computer. */
const owners = storedRecord(
  'vorlane.folderOwners',
  (stored) => (isRecord(stored) ? stored : {}) as Record<string, number | undefined>,
);

export const isOwnFolder = (projectId: string): boolean =>
  owners.read()[projectId] === currentUserId();

/**
 * The folders that may be served to the user. Earlier versions did not note whose they are: these belong to whoever is
 * signed in, and to nobody as whom they act.
 */
export async function ownBindings(bridge: ProjectsBridge): Promise<ProjectBinding[]> {
  const bindings = await bridge.bindings();
  const known = owners.read();
  const userId = currentUserId();
  return bindings.filter(({ projectId }) => (known[projectId] ?? accessTokenUserId()) === userId);
}

export const claimFolder = (projectId: string): void =>
  owners.write({ ...owners.read(), [projectId]: currentUserId() });

export function disownFolder(projectId: string): void {
  const { [projectId]: _owner, ...others } = owners.read();
  owners.write(others);
}
