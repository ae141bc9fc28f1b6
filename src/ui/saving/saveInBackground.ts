import { backoffDelay } from '#base/backoffDelay.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { outcomeOf, type SaveOutcome } from './saveOutcome.ts';

/** How often a failed save is repeated. While the device is offline, there is no limit. */
const mostRetries = 8;
const longestPauseMs = 60_000;

const isOffline = (): boolean => globalThis.navigator?.onLine === false;

/**
 * Saves a text after its editor has closed. Failed attempts are repeated for some minutes, and when the network is back,
 * because the user can't retry any more. Resolves to whether the text was saved. After a sign-out, nothing is saved.
 */
export async function saveInBackground(save: () => Promise<SaveOutcome>): Promise<boolean> {
  const isSignedIn = sessionGuard();
  const ended = new AbortController();
  let isSaved = false;
  const saveOrFail = singleFlight(async () => {
    const outcome = isSignedIn() && (await save().catch(outcomeOf));
    if (outcome === 'error') throw new Error('The text is not saved yet');
    isSaved = outcome === 'saved';
    ended.abort();
  });
  // Don't count these attempts. Otherwise, after a long time offline, the first failure would end the retries.
  onFocusOrReconnect(() => void saveOrFail().catch(() => {}), ended.signal);
  const delayAfter = (_failure: unknown, attempt: number) =>
    attempt < mostRetries || isOffline() ? backoffDelay(attempt, 1000, longestPauseMs) : undefined;
  await retry(saveOrFail, delayAfter, ended.signal).catch(() => {});
  ended.abort();
  return isSaved;
}
