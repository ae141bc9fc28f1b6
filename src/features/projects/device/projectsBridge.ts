import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { getDesktopPlugin, getOlderDesktopHost } from '#hosts/desktop/host.ts';
import { onePerSource } from '#hosts/desktop/onePerSource.ts';
import { createDesktopFolderBridge } from './desktopFolderBridge.ts';
import type { ProjectsBridge } from './folderContract.ts';
import { createOlderSync } from './olderSync.ts';

/** Returns the bridge for a plugin object of the host. The same object always gives the same bridge. */
const bridgeOver = onePerSource((workspace: DesktopPlugins['Workspace']) =>
  createDesktopFolderBridge(workspace, getDesktopPlugin('TextExtract', ['fromWorkspace'])),
);

const olderBridge = onePerSource((projects: ProjectsBridge) => {
  const { sync } = projects;
  return sync ? { ...projects, sync: createOlderSync(projects, sync) } : projects;
});

/** Returns the access to project folders on this computer. Undefined outside the desktop shell. */
export function getProjectsBridge(): ProjectsBridge | undefined {
  const workspace = getDesktopPlugin('Workspace', ['pick', 'run']);
  if (workspace) return bridgeOver(workspace);
  const older = getOlderDesktopHost()?.projects as ProjectsBridge | undefined;
  return older && olderBridge(older);
}
