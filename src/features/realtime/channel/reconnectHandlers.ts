import type { SlowRecovery } from './channel.ts';

/** The functions that restore a lost connection. They are registered here to avoid circular imports. */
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
