import { abortableDelay } from '#base/abortable.ts';
import { ClientPlatform } from '#schema/common/v1/client_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import { DeviceTool } from '#schema/vorlane/project/v1/device_tool_pb.ts';
import { maxStreamRetries, streamRetryDelay } from '#transport/streams/streamRetry.ts';
import { type DeviceWork, serveConnection } from './deviceConnection.ts';
import type { LocalToolName } from './localTools.ts';
import { toolsOnWire } from './toolFrames.ts';

export type DeviceChannelState = 'offline' | 'connecting' | 'online';

export interface DeviceIdentity {
  deviceId: string;
  deviceName: string;
  platform: 'macos' | 'windows' | 'linux';
  appVersion: string;
}

export interface DeviceChannelOptions extends Pick<DeviceWork, 'runTool' | 'cancelTool'> {
  identity(): Promise<DeviceIdentity>;
  /** Returns the ids of all projects that have a folder on this computer. */
  boundProjectIds(): Promise<string[]>;
  /** The tools that the service may use. By default, only those that read files. */
  tools?: readonly LocalToolName[];
  openSocket(): Promise<WebSocket>;
  onState(state: DeviceChannelState): void;
  /** Called with the ids of projects whose folders the service may no longer use. */
  onRevoked(projectIds: readonly string[]): void;
}

export interface DeviceChannel {
  /** Connects again to report that a folder was added or removed. */
  rehello(): void;
  stop(): void;
}

const readOnly: LocalToolName[] = ['list_files', 'search', 'read_file'];
const longestDelayMs = 30_000;

/**
 * Keeps a connection to the service open, through which the assistant works in the project folders on this computer.
 */
export function createDeviceChannel(options: DeviceChannelOptions): DeviceChannel {
  const { identity, boundProjectIds, tools = readOnly, openSocket, onState, onRevoked } = options;
  const { runTool, cancelTool } = options;
  const stopped = new AbortController();
  /** Aborts the current connection, or the wait before the next attempt. */
  let currentStep: AbortController | undefined;
  let skipsDelay = false;
  let failures = 0;

  async function createHello() {
    const [{ platform, appVersion, ...device }, projectIds] = await Promise.all([
      identity(),
      boundProjectIds(),
    ]);
    const supportedTools: DeviceTool[] = tools.flatMap((tool) => toolsOnWire[tool] ?? []);
    const value = {
      ...device,
      platform: enumValue(ClientPlatform, platform),
      appVersion: appVersion || '0',
      boundProjectIds: [...new Set(projectIds)],
      supportedTools: [...new Set(supportedTools)],
    };
    return { case: 'hello' as const, value };
  }

  async function connect(): Promise<void> {
    // Create the controller before loading the list of folders. If a folder is added during the load, `rehello` aborts
    // this attempt.
    const { signal } = (currentStep = new AbortController());
    const hello = await createHello();
    const socket = await openSocket();
    if (signal.aborted) {
      socket.close();
      return;
    }
    const onAck: DeviceWork['onAck'] = ({ revokedProjectIds }) => {
      failures = 0;
      onState('online');
      onRevoked(revokedProjectIds);
    };
    await serveConnection(socket, hello, { runTool, cancelTool, onAck }, signal);
  }

  async function waitBeforeRetry(): Promise<void> {
    const delay = failures < maxStreamRetries ? streamRetryDelay(failures) : longestDelayMs;
    failures += 1;
    const waiting = new AbortController();
    currentStep = waiting;
    if (!skipsDelay) await abortableDelay(delay, waiting.signal).catch(() => undefined);
    skipsDelay = false;
    currentStep = undefined;
  }

  async function run(): Promise<void> {
    while (!stopped.signal.aborted) {
      onState('connecting');
      // Try again after any error.
      await connect().catch(() => undefined);
      currentStep = undefined;
      if (stopped.signal.aborted) return;
      onState('offline');
      await waitBeforeRetry();
    }
  }

  void run();
  return {
    rehello() {
      failures = 0;
      skipsDelay = true;
      currentStep?.abort();
    },
    stop() {
      if (stopped.signal.aborted) return;
      stopped.abort();
      currentStep?.abort();
      onState('offline');
    },
  };
}
