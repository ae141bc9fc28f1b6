import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { createDeviceChannel, type DeviceChannel } from './createDeviceChannel.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { deviceIdentity } from './deviceIdentity.ts';
import { dropRevokedFolder } from './dropLocalBinding.ts';
import type { ProjectsBridge } from './folderContract.ts';
import { ownBindings } from './folderOwners.ts';
import { forgetReports, msBetweenReports, reportFolder } from './folderReports.ts';
import type { LocalToolRequest } from './localTools.ts';
import { getProjectsBridge } from './projectsBridge.ts';

/** The connection through which the assistant uses the folders. Undefined if this computer's shell offers none. */
let channel: DeviceChannel | undefined;

/** Connects again, to report that a folder was added or removed. */
export const rehello = (): void => channel?.rehello();

async function runTool(bridge: ProjectsBridge, request: LocalToolRequest) {
  const outcome = await bridge.toolCall(request);
  if (outcome.ok && outcome.tool === 'read_file')
    useDesktopProjectStore.getState().recordLocalRead(request.projectId, outcome.path);
  return outcome;
}

const openChannel = (bridge: ProjectsBridge): DeviceChannel =>
  createDeviceChannel({
    openSocket: () => openStream('/ws/devices', streamSubprotocols.devices),
    identity: deviceIdentity,
    boundProjectIds: async () => (await ownBindings(bridge)).map(({ projectId }) => projectId),
    tools: bridge.tools,
    cancelTool: (callId) => void bridge.cancelToolCall?.(callId).catch(() => false),
    runTool: (request) => runTool(bridge, request),
    onState: useDesktopProjectStore.getState().setChannel,
    onRevoked: (projectIds) => projectIds.forEach(dropRevokedFolder),
  });

/** Loads this computer's name and the user's folders into the store. Rejects when the signal aborts. */
async function loadFolders(bridge: ProjectsBridge, signal: AbortSignal): Promise<void> {
  const { setDevice, setBindings } = useDesktopProjectStore.getState();
  const device = await bridge.device();
  signal.throwIfAborted();
  setDevice(device);
  const bindings = await ownBindings(bridge);
  signal.throwIfAborted();
  setBindings(bindings);
}

/** Reports the number and size of the files in each folder. */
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
  try {
    await loadFolders(bridge, signal);
  } catch {
    return;
  }
  channel = openChannel(bridge);
  await reportAll(bridge);
}
