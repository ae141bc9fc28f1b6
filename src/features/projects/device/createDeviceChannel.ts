import { abortableDelay } from '#base/abortable.ts';
import { ClientPlatform } from '#schema/common/v1/client_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import type { DeviceHelloAck } from '#schema/vorlane/project/v1/device_channel_pb.ts';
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

/** Returns the message with which this computer introduces itself to the service. */
async function createHello({
  identity,
  boundProjectIds,
  tools = readOnly,
}: Pick<DeviceChannelOptions, 'identity' | 'boundProjectIds' | 'tools'>) {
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

/**
 * Keeps a connection to the service open, through which the assistant works in the project folders on this computer.
 */
export function createDeviceChannel(options: DeviceChannelOptions): DeviceChannel {
  const { openSocket, onState, onRevoked, runTool, cancelTool } = options;
  let isStopped = false;
  /** Ends the current connection and the wait after it, so that the next attempt begins at once. */
  let attempt: AbortController;
  /** The number of attempts in a row that have failed. The delay before the next one depends on it. */
  let failures = 0;

  function onAck({ revokedProjectIds }: DeviceHelloAck): void {
    failures = 0;
    onState('online');
    onRevoked(revokedProjectIds);
  }

  async function connect(signal: AbortSignal): Promise<void> {
    const hello = await createHello(options);
    const socket = await openSocket();
    // If a folder was added in the meantime, `hello` is outdated, and `rehello` has aborted this attempt.
    if (signal.aborted) socket.close();
    else await serveConnection(socket, hello, { runTool, cancelTool, onAck }, signal);
  }

  async function run(): Promise<void> {
    while (!isStopped) {
      attempt = new AbortController();
      onState('connecting');
      // Try again after any error.
      await connect(attempt.signal).catch(() => undefined);
      if (isStopped) return;
      onState('offline');
      const delay = failures < maxStreamRetries ? streamRetryDelay(failures) : longestDelayMs;
      failures += 1;
      await abortableDelay(delay, attempt.signal).catch(() => undefined);
    }
  }

  void run();
  return {
    rehello() {
      failures = 0;
      attempt.abort();
    },
    stop() {
      if (isStopped) return;
      isStopped = true;
      attempt.abort();
      onState('offline');
    },
  };
}
