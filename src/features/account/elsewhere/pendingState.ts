import { randomBytes, toHex } from '#base/random.ts';
import { storedRecord } from '#base/stored.ts';

const lifetime = 10 * 60_000;

/** What a return from WeChat is for: signing in, or binding WeChat to the signed-in account. */
export type WechatIntent = 'login' | 'bind';

export interface PendingState {
  state: string;
  intent: WechatIntent;
}

function parsePending(stored: unknown): PendingState | undefined {
  const { state, intent, createdAt } = Object(stored) as Record<string, unknown>;
  if (typeof state !== 'string' || (intent !== 'login' && intent !== 'bind')) return undefined;
  if (typeof createdAt !== 'number' || Date.now() - createdAt >= lifetime) return undefined;
  return { state, intent };
}

/** The one state that this client waits to see again. It proves that the return was asked for here. */
export function pendingState(key: string) {
  const record = storedRecord(key, parsePending);

  /** Makes a state that begins with the prefix. Fails where nothing can be kept. */
  function create(prefix: string, intent: WechatIntent): string {
    // WeChat promises to bring back letters and digits only.
    const state = prefix + toHex(randomBytes(16));
    const pending = { state, intent, createdAt: Date.now() };
    record.write(pending);
    if (record.read()?.state !== state) throw new Error('The sign-in state cannot be stored');
    return state;
  }

  /** Good for one return, whatever it brings. */
  function take(): PendingState | undefined {
    const pending = record.read();
    record.remove();
    return pending;
  }

  return { create, take, read: record.read, remove: record.remove };
}
