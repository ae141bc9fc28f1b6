import { sessionGuard } from '#transport/session/generation.ts';
import { projectApi } from '../api.ts';
import type { ProjectRecord } from '../records.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { deviceIdentity } from './deviceIdentity.ts';
import { claimFolder, ownBindings } from './folderOwners.ts';
import { reportFolder } from './folderReports.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import { dropLocalBinding, rehello } from './serveFolders.ts';

type BoundProject = Pick<ProjectRecord, 'project_id' | 'ignore_rules'>;

const isBoundHere = (projectId: string): boolean =>
  useDesktopProjectStore.getState().bindings[projectId] !== undefined;

/**
 * Asks the service before anything is bound: the folder that the project has here already may be somebody else's, and stays
 * theirs.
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
  const about = { device_id: deviceId, device_name: deviceName, platform };
  await projectApi.registerProjectDevice(project_id, about);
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
 * Gives the project a folder on this computer: the picked one, or one that the user picks now. Nothing when none was
 * bound. A refusal of the service reaches the caller.
 */
export async function bindProjectFolder(
  project: BoundProject,
  picked?: string,
): Promise<ProjectBinding | undefined> {
  const bridge = getProjectsBridge();
  if (!bridge) return undefined;
  const isSameSession = sessionGuard();
  const selectionId = picked ?? (await bridge.pickFolder?.())?.selectionId;
  // Older shells let the user pick while they bind.
  if (bridge.pickFolder && !selectionId) return undefined;
  try {
    const binding = await registerAndBind(bridge, project, isSameSession, selectionId);
    if (!binding) return undefined;
    rehello();
    void reportFolder(project.project_id, true);
    return binding;
  } finally {
    // Where it was bound, the shell keeps it.
    if (selectionId) void bridge.releaseFolder?.(selectionId).catch(() => false);
  }
}

/** Lets go of the project's folder, and tells the service. */
export async function removeThisDevice(projectId: string): Promise<void> {
  const { device } = useDesktopProjectStore.getState();
  await dropLocalBinding(projectId);
  rehello();
  if (device) await projectApi.removeProjectDevice(projectId, device.deviceId);
}

/** Lets go of the folder of a project that the user no longer has. */
export async function unbindProjectFolder(projectId: string): Promise<void> {
  if (!getProjectsBridge() || !isBoundHere(projectId)) return;
  await dropLocalBinding(projectId);
  rehello();
}

/** Leaves out of the folder what the project's rules leave out. */
export async function applyIgnoreRules(projectId: string, rules: readonly string[]): Promise<void> {
  const bridge = getProjectsBridge();
  if (!bridge || !isBoundHere(projectId)) return;
  if (await bridge.setIgnoreRules(projectId, rules).catch(() => false))
    void reportFolder(projectId, true);
}

/** Finds out which folders the user has on this computer. */
export async function findFolders(): Promise<void> {
  const bridge = getProjectsBridge();
  const isSameSession = sessionGuard();
  const bindings = bridge ? await ownBindings(bridge) : [];
  if (isSameSession()) useDesktopProjectStore.getState().setBindings(bindings);
}

/** Whether the folder now has the wanted value. */
export async function setProjectScriptsAllowed(
  projectId: string,
  allowed: boolean,
): Promise<boolean> {
  if (!(await getProjectsBridge()?.setScriptsAllowed?.(projectId, allowed))) return false;
  await findFolders();
  return true;
}
