import type { SlowRecovery } from './channel.ts';

/**
 * The functions that restore a lost connection. They import the modules that notice the loss, so those modules can't
 * import them. Instead, the functions are registered here.
 */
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
