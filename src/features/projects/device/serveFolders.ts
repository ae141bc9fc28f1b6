import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { createDeviceChannel, type DeviceChannel } from './createDeviceChannel.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { deviceIdentity } from './deviceIdentity.ts';
import { disownFolder, isOwnFolder, ownBindings } from './folderOwners.ts';
import { useFolderSyncs } from './folderSyncs.ts';
import { forgetReport, forgetReports, msBetweenReports, reportFolder } from './folderReports.ts';
import type { LocalToolRequest } from './localTools.ts';
import type { ProjectsBridge } from './folderContract.ts';
import { getProjectsBridge } from './projectsBridge.ts';

let channel: DeviceChannel | undefined;

/** Connects again, to report that a folder was added or removed. */
export const rehello = (): void => channel?.rehello();

/** Unbinds a project's folder. Its files stay on the disk. */
export async function dropLocalBinding(projectId: string): Promise<void> {
  await getProjectsBridge()
    ?.unbind(projectId)
    .catch(() => false);
  disownFolder(projectId);
  hideFolder(projectId);
}

function hideFolder(projectId: string): void {
  useDesktopProjectStore.getState().dropBinding(projectId);
  forgetReport(projectId);
  // Decline a sync of this folder that waits for an answer. A later answer would apply to the project's next folder.
  useFolderSyncs.getState().syncs[projectId]?.question?.answer(false);
}

/**
 * Unbinds the folder of a project to which the user has lost access. If the folder belongs to another user of this
 * computer, only hides it.
 */
function dropRevokedFolder(projectId: string): void {
  if (isOwnFolder(projectId)) void dropLocalBinding(projectId);
  else hideFolder(projectId);
}

async function runTool(bridge: ProjectsBridge, request: LocalToolRequest) {
  const outcome = await bridge.toolCall(request);
  if (outcome.ok && outcome.tool === 'read_file')
    useDesktopProjectStore.getState().recordLocalRead(request.projectId, outcome.path);
  return outcome;
}

async function reportAll(bridge: ProjectsBridge): Promise<void> {
  const bindings = await ownBindings(bridge).catch(() => []);
  for (const { projectId } of bindings) await reportFolder(projectId);
}

/** Lets the assistant work in the project folders on this computer until the signal aborts. */
export async function serveFolders(signal: AbortSignal): Promise<void> {
  const bridge = getProjectsBridge();
  if (!bridge || signal.aborted) return;
  const reports = setInterval(() => void reportAll(bridge), msBetweenReports);
  signal.addEventListener('abort', () => {
    clearInterval(reports);
    channel?.stop();
    channel = undefined;
    forgetReports();
  });

  const { setDevice, setBindings, setChannel } = useDesktopProjectStore.getState();
  try {
    const device = await bridge.device();
    if (signal.aborted) return;
    setDevice(device);
    const bindings = await ownBindings(bridge);
    if (signal.aborted) return;
    setBindings(bindings);
  } catch {
    return;
  }
  channel = createDeviceChannel({
    openSocket: () => openStream('/ws/devices', streamSubprotocols.devices),
    identity: deviceIdentity,
    boundProjectIds: async () => (await ownBindings(bridge)).map(({ projectId }) => projectId),
    tools: bridge.tools,
    cancelTool: (callId) => void bridge.cancelToolCall?.(callId).catch(() => false),
    runTool: (request) => runTool(bridge, request),
    onState: setChannel,
    onRevoked: (projectIds) => projectIds.forEach(dropRevokedFolder),
  });
  await reportAll(bridge);
}
