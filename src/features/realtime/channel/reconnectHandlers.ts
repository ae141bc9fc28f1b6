import type { SlowRecovery } from './channel.ts';

/** How a lost connection comes back. What does it stands above everything that can lose it, and registers here. */
interface WaysBack {
  openSocket(): Promise<void>;
  runSlowRecovery(recovery: SlowRecovery): Promise<void>;
}

export const reconnectHandlers: WaysBack = {
  openSocket: async () => {},
  runSlowRecovery: async () => {},
};

export function registerWayBack(way: Partial<WaysBack>): void {
  Object.assign(reconnectHandlers, way);
}
