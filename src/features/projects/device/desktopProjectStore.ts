import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { DeviceChannelState } from './createDeviceChannel.ts';
import type { ProjectBinding } from './folderContract.ts';

interface Computer {
  deviceId: string;
  deviceName: string;
}

/** A file that the assistant read on this computer. */
interface LocalRead {
  projectId: string;
  path: string;
  /** In milliseconds since the epoch. */
  at: number;
}

interface DesktopProjects {
  /** This computer, once it has shown that folders of it can be used. */
  device?: Computer;
  available: boolean;
  /** The folders on this computer, by their projects. */
  bindings: Record<string, ProjectBinding>;
  channel: DeviceChannelState;
  /** The latest, oldest first. */
  localReads: LocalRead[];
}

const mostReads = 200;

/** It stays the same whoever signs in. */
let computer: Computer | undefined;

/** The projects that have a folder on this computer. */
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
