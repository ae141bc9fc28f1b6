import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { SilentDatabaseError } from './failures.ts';

/** Timeout for the database. Another page may block it for ever, while the user waits for a recording to be saved. */
const patienceMs = 15_000;
/** How often to check whether the database has responded. */
const checkIntervalMs = 500;

const pendingWrites = new Set<Promise<unknown>>();
/** When the database last responded, or when the first pending write began. */
let silentSince = 0;
/** Whether a call has timed out since the last response. Later calls then fail faster. */
let hasTimedOut = false;

/** Remembers a write until it has ended. The database counts as silent only while a write is pending. */
export function trackWrite<Result>(written: Promise<Result>): Promise<Result> {
  const end = () => {
    pendingWrites.delete(written);
    silentSince = performance.now();
    hasTimedOut = false;
  };
  if (pendingWrites.size === 0) silentSince = performance.now();
  pendingWrites.add(written);
  written.then(end, end);
  return written;
}

const isSilent = () => pendingWrites.size > 0 && performance.now() - silentSince > patienceMs;

/** Returns the result of `work`. Throws if the database stops responding, but doesn't cancel the work. */
export async function unlessSilent<Result>(work: Promise<Result>): Promise<Result> {
  const ended = work.then((result) => ({ result }));
  // A suspended page receives the responses just after it resumes. So throw only if two checks in a row find no
  // response.
  for (let wasSilent = hasTimedOut; ; wasSilent = isSilent()) {
    const answer = await withSoftTimeout(
      ended,
      hasTimedOut ? checkIntervalMs / 10 : checkIntervalMs,
    );
    if (answer) return answer.result;
    if (!wasSilent || !isSilent()) continue;
    hasTimedOut = true;
    throw new SilentDatabaseError('The database does not answer');
  }
}

/** Waits until all writes have ended, or the database has stopped responding. */
export async function waitForSegmentedWrites(): Promise<void> {
  while (pendingWrites.size > 0 && !isSilent())
    await unlessSilent(Promise.allSettled(pendingWrites)).catch(() => {});
}
