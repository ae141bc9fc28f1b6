import { createSerialQueue } from '#base/createSerialQueue.ts';
import { randomUuid } from '#base/random.ts';
import { onSessionReset } from '#transport/session/generation.ts';

/** Names this page to the others: a page that records renews its claim to the recording under this name. */
export const pageId = randomUuid();

/** The delivery that goes on for a recording, with the one that follows for whoever asked meanwhile. */
interface Run {
  running: Promise<unknown>;
  next?: Promise<unknown>;
}

/** The time for which one user is signed in. All that is under way for the recordings belongs to it and ends with it. */
class Period {
  constructor(readonly ownerId?: number) {}
  /** Recordings that this page makes right now, each with its claim, which keeps others from taking it up. */
  readonly live = new Map<string, { release(): Promise<void> }>();
  /** Recordings that are being thrown away. */
  readonly discarding = new Set<string>();
  readonly deliveries = new Map<string, Run>();
  /** Recordings whose next delivery waits for nothing. */
  readonly urgent = new Set<string>();
  readonly timers = new Map<string, ReturnType<typeof setTimeout>>();
  /** The moments that this page has brought recordings into, whatever the disk has taken a note of. */
  readonly saved = new Map<string, number>();
  readonly looks = createSerialQueue();
  nextLook?: ReturnType<typeof setTimeout>;
  /** Recordings that other pages are making, of which this one waits for the end. */
  readonly elsewhere = new Set<string>();
  readonly end = new AbortController();
}

let current = new Period();

export const currentPeriod = (): Period => current;

/** Taken before asynchronous work; tells afterwards whether the same user is still signed in. */
export function periodGuard(): () => boolean {
  const taken = current;
  return () => taken === current;
}

/** The recordings of this user are the ones that are sent from now on. */
export function beginPeriod(ownerId: number): Period {
  if (current.ownerId !== ownerId) replacePeriod(new Period(ownerId));
  return current;
}

function replacePeriod(next: Period): void {
  const { timers, nextLook, end } = current;
  current = next;
  clearTimeout(nextLook);
  for (const timer of timers.values()) clearTimeout(timer);
  end.abort();
}

/** The user has signed out. What is stored stays for the next time. */
export function endPeriod(): void {
  if (current.ownerId !== undefined) replacePeriod(new Period());
}

onSessionReset(endPeriod);

/** A recording some of which could not be written: only this page has it. */
interface RetainedCapture {
  /** Keeps it in the recovery store, if it is this user's. */
  restoreLocalBackup(ownerId: number): Promise<void>;
}

/** By local id. They outlast the sign-out: their user may come back to this page. */
export const retainedCaptures = new Map<string, RetainedCapture>();
