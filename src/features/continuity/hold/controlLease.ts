import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';

/** The control that this page has over a recording. Once it is lost or released, it never comes back. */
export interface RecordingControlOwnership {
  /** Aborted when the control is lost or released. */
  signal: AbortSignal;
  isOwned(): boolean;
  release(): void;
}

interface RecordingLeaseRecord {
  token: string;
  /** In milliseconds since the epoch. */
  expires: number;
}

/** A page that wants the lease. The page with the lowest ticket gets it. */
interface RecordingLeaseContender extends RecordingLeaseRecord {
  ticket: number;
}

const leaseMs = 15_000;
const renewalMs = 5000;

function parse(stored: string | null): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(stored ?? '');
    return isRecord(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

function readLease(leaseKey: string): RecordingLeaseRecord | undefined {
  const lease = parse(localStorage.getItem(leaseKey));
  const isValid = typeof lease?.token === 'string' && Number.isFinite(lease.expires);
  return isValid ? (lease as unknown as RecordingLeaseRecord) : undefined;
}

const isLeased = (leaseKey: string): boolean => (readLease(leaseKey)?.expires ?? 0) > Date.now();

function readContender(stored: string | null): RecordingLeaseContender | undefined {
  const contender = parse(stored) as Partial<RecordingLeaseContender> | undefined;
  const isValid =
    typeof contender?.token === 'string' &&
    Number.isFinite(contender.expires) &&
    contender.expires! > Date.now() &&
    Number.isFinite(contender.ticket) &&
    contender.ticket! >= 1;
  return isValid ? (contender as RecordingLeaseContender) : undefined;
}

/** Returns the pages that want the lease now, and deletes the entries of pages that no longer do. */
function readContenders(prefix: string): RecordingLeaseContender[] {
  const contenders: RecordingLeaseContender[] = [];
  for (let index = localStorage.length - 1; index >= 0; index -= 1) {
    const key = localStorage.key(index);
    if (!key?.startsWith(prefix)) continue;
    const contender = readContender(localStorage.getItem(key));
    if (contender) contenders.push(contender);
    else localStorage.removeItem(key);
  }
  return contenders;
}

/** Waits until other pages that started at the same time have written their entries, too. */
const untilContendersAreWritten = (): Promise<void> =>
  new Promise((resolve) => {
    if (typeof MessageChannel === 'undefined') return void setTimeout(resolve);
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(undefined);
  });

/**
 * Takes control of a recording in browsers without the Web Locks API. Uses a lease in local storage, which all pages
 * share.
 */
export async function acquireControlLease(
  key: string,
  heldLeases: Set<string>,
): Promise<RecordingControlOwnership | undefined> {
  const leaseKey = `vorlane:recording-lease:${key}`;
  if (isLeased(leaseKey)) return undefined;
  localStorage.removeItem(leaseKey);

  const prefix = `vorlane:recording-contender:${encodeURIComponent(key)}:`;
  const token = randomUuid();
  const ticket = Math.max(0, ...readContenders(prefix).map((contender) => contender.ticket)) + 1;
  const own: RecordingLeaseContender = { token, ticket, expires: Date.now() + leaseMs };
  localStorage.setItem(prefix + token, JSON.stringify(own));
  try {
    await untilContendersAreWritten();
    if (heldLeases.has(key) || isLeased(leaseKey)) return undefined;
    const [first] = readContenders(prefix).toSorted(
      (one, other) => one.ticket - other.ticket || (one.token < other.token ? -1 : 1),
    );
    if (first?.token !== token) return undefined;
    if (!writeLease(leaseKey, token)) return undefined;
    heldLeases.add(key);
  } finally {
    localStorage.removeItem(prefix + token);
  }
  return keepLease(leaseKey, token, () => heldLeases.delete(key));
}

/**
 * Writes the lease, and returns whether this page has it afterwards. Another page may have written at the same time.
 */
function writeLease(leaseKey: string, token: string): boolean {
  const lease: RecordingLeaseRecord = { token, expires: Date.now() + leaseMs };
  localStorage.setItem(leaseKey, JSON.stringify(lease));
  return readLease(leaseKey)?.token === token;
}

function keepLease(leaseKey: string, token: string, end: () => void): RecordingControlOwnership {
  const control = new AbortController();
  const lose = () => {
    if (control.signal.aborted) return;
    clearInterval(renewal);
    end();
    control.abort();
  };
  const attempt = (check: () => boolean): boolean => {
    try {
      return check();
    } catch {
      return false;
    }
  };
  const isOurs = () => isLeased(leaseKey) && readLease(leaseKey)?.token === token;
  const isOwned = () => {
    if (!control.signal.aborted && !attempt(isOurs)) lose();
    return !control.signal.aborted;
  };
  const renewal = setInterval(() => {
    if (isOwned() && !attempt(() => writeLease(leaseKey, token))) lose();
  }, renewalMs);

  return {
    signal: control.signal,
    isOwned,
    release() {
      if (control.signal.aborted) return;
      attempt(() => {
        if (readLease(leaseKey)?.token === token) localStorage.removeItem(leaseKey);
        return true;
      });
      lose();
    },
  };
}
