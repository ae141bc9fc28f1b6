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
  /** Whose folders this computer has. */
  boundProjectIds(): Promise<string[]>;
  /** Without it, the computer only shows its files. */
  tools?: readonly LocalToolName[];
  openSocket(): Promise<WebSocket>;
  onState(state: DeviceChannelState): void;
  /** This computer may no longer serve the projects. */
  onRevoked(projectIds: readonly string[]): void;
}

export interface DeviceChannel {
  /** Introduces this computer anew: it has another folder, or one less. */
  rehello(): void;
  stop(): void;
}

const readOnly: LocalToolName[] = ['list_files', 'search', 'read_file'];
const longestDelay = 30_000;

/** Keeps a line to the service open, over which its assistant works in the project folders of this computer. */
export function createDeviceChannel(options: DeviceChannelOptions): DeviceChannel {
  const { identity, boundProjectIds, tools = readOnly, openSocket, onState, onRevoked } = options;
  const { runTool, cancelTool } = options;
  const stopped = new AbortController();
  /** Ends the connection that stands or is made now, or the wait for the next one. */
  let moveOn: AbortController | undefined;
  let hurries = false;
  let failures = 0;

  async function greeting() {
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
    // Whoever adds a folder from here on wants another greeting.
    const { signal } = (moveOn = new AbortController());
    const hello = await greeting();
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

  async function pause(): Promise<void> {
    const delay = failures < maxStreamRetries ? streamRetryDelay(failures) : longestDelay;
    failures += 1;
    const waiting = new AbortController();
    moveOn = waiting;
    if (!hurries) await abortableDelay(delay, waiting.signal).catch(() => undefined);
    hurries = false;
    moveOn = undefined;
  }

  async function run(): Promise<void> {
    while (!stopped.signal.aborted) {
      onState('connecting');
      // Whatever went wrong, the next attempt may do better.
      await connect().catch(() => undefined);
      moveOn = undefined;
      if (stopped.signal.aborted) return;
      onState('offline');
      await pause();
    }
  }

  void run();
  return {
    rehello() {
      failures = 0;
      hurries = true;
      moveOn?.abort();
    },
    stop() {
      if (stopped.signal.aborted) return;
      stopped.abort();
      moveOn?.abort();
      onState('offline');
    },
  };
}
