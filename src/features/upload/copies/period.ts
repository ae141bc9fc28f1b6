import { createSerialQueue } from '#base/createSerialQueue.ts';
import { randomUuid } from '#base/random.ts';
import { onSessionReset } from '#transport/session/generation.ts';

/** Identifies this page in the lease of a recording. */
export const pageId = randomUuid();

/** Running delivery of a recording to its moment. `next` is set if `deliver` was called again during this delivery. */
interface Run {
  running: Promise<unknown>;
  next?: Promise<unknown>;
}

/**
 * Time during which one user is signed in. Everything that this page does for the user's recordings belongs to a
 * period, and stops at its end.
 */
class Period {
  constructor(readonly ownerId?: number) {}
  /** Recordings that this page is making now. Their claims keep other pages from uploading them. */
  readonly live = new Map<string, { release(): Promise<void> }>();
  /** Recordings that are being deleted. */
  readonly discarding = new Set<string>();
  readonly deliveries = new Map<string, Run>();
  /** Recordings whose next delivery starts without the delay after a failure. */
  readonly urgent = new Set<string>();
  readonly deliveryTimers = new Map<string, ReturnType<typeof setTimeout>>();
  /** Ids of the moments to which this page has added recordings, keyed by recording id. */
  readonly savedMomentIds = new Map<string, number>();
  readonly searches = createSerialQueue();
  nextSearch?: ReturnType<typeof setTimeout>;
  /** Recordings that other pages are making. This page waits for them to end. */
  readonly capturedElsewhere = new Set<string>();
  readonly end = new AbortController();
}

let current = new Period();

export const currentPeriod = (): Period => current;

/**
 * Returns a function that tells whether the same user is still signed in. Call that function after asynchronous work.
 */
export function periodGuard(): () => boolean {
  const taken = current;
  return () => taken === current;
}

/** Starts a new period if another user has signed in. */
export function beginPeriod(ownerId: number): Period {
  if (current.ownerId !== ownerId) replacePeriod(new Period(ownerId));
  return current;
}

function replacePeriod(next: Period): void {
  const { deliveryTimers, nextSearch, end } = current;
  current = next;
  clearTimeout(nextSearch);
  for (const timer of deliveryTimers.values()) clearTimeout(timer);
  end.abort();
}

/** Stops all uploads after a sign-out. Stored recordings stay until the next sign-in. */
export function endPeriod(): void {
  if (current.ownerId !== undefined) replacePeriod(new Period());
}

onSessionReset(endPeriod);

/** Recording that is complete only in this page's memory, because the disk has refused some of it. */
interface RetainedCapture {
  /** Stores the recording as one file, if it belongs to this user. */
  restoreLocalBackup(ownerId: number): Promise<void>;
}

/** Keyed by recording id. The entries stay after a sign-out, because their user may sign in again on this page. */
export const retainedCaptures = new Map<string, RetainedCapture>();
