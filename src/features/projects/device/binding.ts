import { sessionGuard } from '#transport/session/generation.ts';
import { projectApi } from '../api.ts';
import type { ProjectRecord } from '../records.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { deviceIdentity } from './deviceIdentity.ts';
import { claimFolder, ownBindings } from './folderOwners.ts';
import { reportFolder } from './folderReports.ts';
import type { ProjectBinding, ProjectsBridge } from './folderContract.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import { beingBound, dropLocalBinding, rehello } from './serveFolders.ts';

type BoundProject = Pick<ProjectRecord, 'project_id' | 'ignore_rules'>;

const isBoundHere = (projectId: string): boolean =>
  useDesktopProjectStore.getState().bindings[projectId] !== undefined;

async function bindAndRegister(
  bridge: ProjectsBridge,
  { project_id, ignore_rules }: BoundProject,
  selectionId?: string,
): Promise<ProjectBinding | undefined> {
  const isSameSession = sessionGuard();
  const { deviceId, deviceName, platform } = await deviceIdentity();
  if (!isSameSession()) return undefined;
  const { setDevice, putBinding } = useDesktopProjectStore.getState();
  setDevice({ deviceId, deviceName });
  const binding = await bridge.bindFolder(project_id, ignore_rules, selectionId);
  if (!binding) return undefined;
  try {
    if (isSameSession())
      await projectApi.registerProjectDevice(project_id, {
        device_id: deviceId,
        device_name: deviceName,
        platform,
      });
  } catch (failure) {
    await dropLocalBinding(project_id);
    if (isSameSession()) throw failure;
  }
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
  selectionId?: string,
): Promise<ProjectBinding | undefined> {
  const bridge = getProjectsBridge();
  if (!bridge) return undefined;
  const { project_id } = project;
  beingBound.add(project_id);
  const binding = await bindAndRegister(bridge, project, selectionId).finally(() =>
    beingBound.delete(project_id),
  );
  if (!binding) return undefined;
  rehello();
  void reportFolder(project_id, true);
  return binding;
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

/** Whether the folder now has the wanted value. */
export async function setProjectScriptsAllowed(
  projectId: string,
  allowed: boolean,
): Promise<boolean> {
  const bridge = getProjectsBridge();
  const isSameSession = sessionGuard();
  if (!(await bridge?.setScriptsAllowed?.(projectId, allowed))) return false;
  const bindings = await ownBindings(bridge!);
  if (isSameSession()) useDesktopProjectStore.getState().setBindings(bindings);
  return true;
}
