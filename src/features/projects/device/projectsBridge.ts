import type { DesktopPlugins } from '#hosts/desktop/contract.ts';
import { getDesktopPlugin, getOlderDesktopHost } from '#hosts/desktop/host.ts';
import { onePerSource } from '#hosts/desktop/onePerSource.ts';
import type { ProjectsBridge } from './folderContract.ts';
import { createWorkspaceBridge } from './workspaceBridge.ts';

/** Built anew only where the host hands out another plugin. */
const bridgeOver = onePerSource((workspace: DesktopPlugins['Workspace']) =>
  createWorkspaceBridge(workspace, getDesktopPlugin('TextExtract', ['fromWorkspace'])),
);

/** Nothing outside the desktop shell. */
export function getProjectsBridge(): ProjectsBridge | undefined {
  const workspace = getDesktopPlugin('Workspace', ['pick', 'run']);
  if (workspace) return bridgeOver(workspace);
  return getOlderDesktopHost()?.projects as ProjectsBridge | undefined;
}
