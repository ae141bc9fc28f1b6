import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { withCrossTabLock } from '#base/withCrossTabLock.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { sendBehaviorEvents } from './behaviorBatch.ts';

const capacity = 500;
const batchSize = 100;

const listOf = (stored: unknown): unknown[] => (Array.isArray(stored) ? stored : []);

/** Returns the stored events of the signed-in user, or undefined if no user is signed in. */
function currentOutbox() {
  const userId = accessTokenUserId();
  return userId === undefined ? undefined : userRecord('behaviorEvents', listOf, { userId });
}

/** Returns an event as text, to compare it with other events. */
const written = (event: unknown): string => JSON.stringify(event);

async function flush(): Promise<void> {
  const outbox = currentOutbox();
  if (!outbox || outbox.read().length === 0 || !navigator.onLine) return;
  const isSameSession = sessionGuard();
  await withCrossTabLock('behavior_outbox', async () => {
    while (isSameSession()) {
      const batch = outbox.read().slice(0, batchSize);
      await sendBehaviorEvents(batch);
      const sent = new Set(batch.map(written));
      // Read the outbox again, because more events may have been added during the request.
      const unsent = outbox.read().filter((event) => !sent.has(written(event)));
      outbox.write(unsent);
      if (unsent.length === 0) return;
    }
  });
}

const flushOnce = sessionFlight(flush);

/** Sends the stored events. If this fails, they stay stored for the next attempt. */
export const flushBehaviorAnalytics = (): Promise<void> => flushOnce().catch(() => {});

/**
 * Stores an event, given as JSON, until the service has received it. Without a signed-in user, the event is dropped.
 */
export function keepBehaviorEvent(event: object): void {
  const outbox = currentOutbox();
  if (!outbox) return;
  outbox.write([...outbox.read(), event].slice(-capacity));
  void flushBehaviorAnalytics();
}

let isInstalled = false;

/**
 * Sends the stored events now, and whenever the user returns to the page or the network is back. Returns a function
 * that stops this.
 */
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
