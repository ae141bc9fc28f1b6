import { sessionGuard } from '#transport/session/generation.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { userRecord } from '#transport/session/userStorage.ts';

const capacity = 500;
const batchSize = 100;

const listOf = (stored: unknown): unknown[] => (Array.isArray(stored) ? stored : []);

/** Each account has its own. Who acts as another user must not leave traces in that user's name. */
function currentOutbox() {
  const userId = accessTokenUserId();
  if (userId === undefined || isImpersonating()) return undefined;
  return userRecord('behaviorEvents', listOf, { userId });
}

/** Every event has an id of its own, so no two are written alike. */
const written = (event: unknown): string => JSON.stringify(event);

async function flush(): Promise<void> {
  const outbox = currentOutbox();
  if (!outbox || outbox.read().length === 0 || !navigator.onLine) return;
  const isSameSession = sessionGuard();
  const { sendBehaviorEvents } = await import('./behaviorBatch.ts');
  await withCrossTabLock('behavior_outbox', async () => {
    while (isSameSession()) {
      const batch = outbox.read().slice(0, batchSize);
      await sendBehaviorEvents(batch);
      const sent = new Set(batch.map(written));
      // Read again: more may have been recorded meanwhile.
      const left = outbox.read().filter((event) => !sent.has(written(event)));
      outbox.write(left);
      if (left.length === 0) return;
    }
  });
}

const flushOnce = sessionFlight(flush);

/** Sends what is waiting. What fails stays for the next time. */
export const flushBehaviorAnalytics = (): Promise<void> => flushOnce().catch(() => {});

/** Keeps an event, in its JSON form, until the service has it. Without a signed-in user it is dropped. */
export function keepBehaviorEvent(event: object): void {
  const outbox = currentOutbox();
  if (!outbox) return;
  outbox.write([...outbox.read(), event].slice(-capacity));
  void flushBehaviorAnalytics();
}

let isInstalled = false;

/** Sends what is waiting now, and whenever the user or the network is back. Returns what stops it. */
export function initializeBehaviorAnalytics(): () => void {
  if (isInstalled) return () => {};
  isInstalled = true;
  const listening = new AbortController();
  const send = () => void flushBehaviorAnalytics();
  onFocusOrReconnect(send, listening.signal);
  send();
  return () => {
    isInstalled = false;
    listening.abort();
  };
}
