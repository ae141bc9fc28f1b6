import type { SlowRecovery } from './channel.ts';

/**
 * The functions that restore a lost connection. They import the modules that notice the loss, so those modules can't
 * import them. Instead, the functions are registered here.
 */
interface ReconnectHandlers {
  openSocket(): Promise<void>;
  runSlowRecovery(recovery: SlowRecovery): Promise<void>;
}

export const reconnectHandlers: ReconnectHandlers = {
  openSocket: async () => {},
  runSlowRecovery: async () => {},
};

export function registerReconnectHandlers(handlers: Partial<ReconnectHandlers>): void {
  Object.assign(reconnectHandlers, handlers);
}
