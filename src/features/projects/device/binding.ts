import { sessionGuard } from '#transport/session/generation.ts';
import { projectApi } from '../api.ts';
import type { ProjectRecord } from '../records.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { deviceIdentity } from './deviceIdentity.ts';
import { dropLocalBinding } from './dropLocalBinding.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';
import { claimFolder, ownBindings } from './folderOwners.ts';
import { reportFolder } from './folderReports.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import { rehello } from './serveFolders.ts';

type BoundProject = Pick<ProjectRecord, 'project_id' | 'ignore_rules'>;

const isBoundHere = (projectId: string): boolean =>
  useDesktopProjectStore.getState().bindings[projectId] !== undefined;

/**
 * Registers this computer at the service, and then binds the folder. If the registration fails, the project's current
 * folder stays bound.
 */
async function registerAndBind(
  bridge: ProjectsBridge,
  { project_id, ignore_rules }: BoundProject,
  isSameSession: () => boolean,
  selectionId?: string,
): Promise<ProjectBinding | undefined> {
  const { deviceId, deviceName, platform } = await deviceIdentity();
  if (!isSameSession()) return undefined;
  const { setDevice, putBinding } = useDesktopProjectStore.getState();
  setDevice({ deviceId, deviceName });
  const device = { device_id: deviceId, device_name: deviceName, platform };
  await projectApi.registerProjectDevice(project_id, device);
  let binding: ProjectBinding | undefined;
  try {
    if (isSameSession()) binding = await bridge.bindFolder(project_id, ignore_rules, selectionId);
  } finally {
    if (!binding && isSameSession() && !isBoundHere(project_id))
      await projectApi.removeProjectDevice(project_id, deviceId);
  }
  if (!binding) return undefined;
  if (!isSameSession()) {
    await bridge.unbind(project_id);
    return undefined;
  }
  claimFolder(project_id);
  putBinding(binding);
  return binding;
}

/**
 * Binds the picked folder to the project, or lets the user pick a folder first. Returns undefined if no folder was
 * bound.
 */
export async function bindProjectFolder(
  project: BoundProject,
  picked?: string,
): Promise<ProjectBinding | undefined> {
  const bridge = getProjectsBridge();
  if (!bridge) return undefined;
  const isSameSession = sessionGuard();
  const selectionId = picked ?? (await bridge.pickFolder?.())?.selectionId;
  // Older shells have no `pickFolder`. They let the user pick a folder in `bindFolder`.
  if (bridge.pickFolder && !selectionId) return undefined;
  try {
    const binding = await registerAndBind(bridge, project, isSameSession, selectionId);
    if (!binding) return undefined;
    // Connect again, so that the service knows the new folder.
    rehello();
    void reportFolder(project.project_id, { isChanged: true });
    return binding;
  } finally {
    // Release the picked folder. This has no effect if the folder was bound.
    if (selectionId) void bridge.releaseFolder?.(selectionId).catch(() => false);
  }
}

/** Unbinds the project's folder on this computer, and unregisters this computer from the project. */
export async function removeThisDevice(projectId: string): Promise<void> {
  const { device } = useDesktopProjectStore.getState();
  await dropLocalBinding(projectId);
  rehello();
  if (device) await projectApi.removeProjectDevice(projectId, device.deviceId);
}

/** Unbinds the folder of a project that the user has left or deleted. */
export async function unbindProjectFolder(projectId: string): Promise<void> {
  if (!getProjectsBridge() || !isBoundHere(projectId)) return;
  await dropLocalBinding(projectId);
  rehello();
}

/** Applies the project's ignore rules to its folder on this computer. */
export async function applyIgnoreRules(projectId: string, rules: readonly string[]): Promise<void> {
  const bridge = getProjectsBridge();
  if (!bridge || !isBoundHere(projectId)) return;
  if (await bridge.setIgnoreRules(projectId, rules).catch(() => false))
    void reportFolder(projectId, { isChanged: true });
}

/** Loads the user's folders on this computer into the store. */
export async function loadFolderBindings(): Promise<void> {
  const bridge = getProjectsBridge();
  const isSameSession = sessionGuard();
  const bindings = bridge ? await ownBindings(bridge) : [];
  if (isSameSession()) useDesktopProjectStore.getState().setBindings(bindings);
}

/** Allows or forbids scripts in the project's folder. Returns whether this has succeeded. */
export async function setProjectScriptsAllowed(
  projectId: string,
  allowed: boolean,
): Promise<boolean> {
  if (!(await getProjectsBridge()?.setScriptsAllowed?.(projectId, allowed))) return false;
  await loadFolderBindings();
  return true;
}
