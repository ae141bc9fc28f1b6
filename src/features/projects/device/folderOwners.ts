import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';

/** Who has connected the folder of each project. Several people may sign in on one computer. */
const owners = storedRecord(
  'vorlane.folderOwners',
  (stored) => (isRecord(stored) ? stored : {}) as Record<string, number | undefined>,
);

export const isOwnFolder = (projectId: string): boolean =>
  owners.read()[projectId] === accessTokenUserId();

/** The folders that may be served to whoever is signed in. Earlier versions did not note whose they are. */
export async function ownBindings(bridge: ProjectsBridge): Promise<ProjectBinding[]> {
  const bindings = await bridge.bindings();
  const known = owners.read();
  const userId = accessTokenUserId();
  return bindings.filter(({ projectId }) => (known[projectId] ?? userId) === userId);
}

export const claimFolder = (projectId: string): void =>
  owners.write({ ...owners.read(), [projectId]: accessTokenUserId() });

export function disownFolder(projectId: string): void {
  const { [projectId]: _owner, ...others } = owners.read();
  owners.write(others);
}
