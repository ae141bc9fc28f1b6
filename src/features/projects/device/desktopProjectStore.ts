import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { DeviceChannelState } from './createDeviceChannel.ts';
import type { ProjectBinding } from './folderContract.ts';

interface Computer {
  deviceId: string;
  deviceName: string;
}

/** A file that the assistant has read on this computer. */
interface LocalRead {
  projectId: string;
  path: string;
  /** Time in milliseconds since the epoch. */
  at: number;
}

interface DesktopProjects {
  /** This computer. Set once its shell has given access to folders. */
  device?: Computer;
  available: boolean;
  /** The folders on this computer, by project id. */
  bindings: Record<string, ProjectBinding>;
  channel: DeviceChannelState;
  /** The files that the assistant has read last, oldest first. */
  localReads: LocalRead[];
}

const mostReads = 200;

/** This computer, stored outside the session because it stays the same when another user signs in. */
let computer: Computer | undefined;

/** The project folders on this computer, and the state of the connection through which the assistant uses them. */
export const useDesktopProjectStore = createSessionStore(
  (): DesktopProjects => ({
    device: computer,
    available: computer !== undefined,
    bindings: {},
    channel: 'offline',
    localReads: [],
  }),
  (set, get) => ({
    setDevice(device: Computer | undefined): void {
      computer = device;
      set({ device, available: device !== undefined });
    },
    setBindings: (bindings: readonly ProjectBinding[]): void =>
      set({ bindings: Object.fromEntries(bindings.map((each) => [each.projectId, each])) }),
    putBinding: (binding: ProjectBinding): void =>
      set({ bindings: { ...get().bindings, [binding.projectId]: binding } }),
    dropBinding(projectId: string): void {
      const { [projectId]: _dropped, ...bindings } = get().bindings;
      set({ bindings });
    },
    setChannel: (channel: DeviceChannelState): void => set({ channel }),
    recordLocalRead: (projectId: string, path: string, at = Date.now()): void =>
      set({ localReads: [...get().localReads, { projectId, path, at }].slice(-mostReads) }),
  }),
);
