import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import { localToolFailureKey } from '../failures.ts';
import type { CloudFile } from './compareSnapshot.ts';
import { SnapshotSyncError } from './syncReport.ts';
import type { BaselineChange, BaselineEntry, SentChange, SyncBridge } from './syncBridge.ts';
import { elsewhere, isValidBaselineUpdate, mostBaselineChanges } from './syncState.ts';

type StoredNotes = Awaited<ReturnType<SyncBridge['baseline']>>;
export type Notes = Map<string, BaselineEntry>;

interface Side {
  /** Of the cloud. */
  revision: number;
  /** As the cloud names this computer. */
  deviceName: string;
}

const nothing: BaselineEntry = { versionId: '', sha256: '' };
/** All notes are written anew each time, so those of one second are written together. */
const longestWaitMs = 1000;
const notBound = localToolFailureKey('project_not_bound');

/**
 * Finds out whether a change has arrived to which there was no answer. Somebody else may have written the same since: that
 * is theirs, and not agreed on.
 */
function settle(
  { askedSha256, ...before }: SentChange,
  file: CloudFile | undefined,
  { revision, deviceName }: Side,
): BaselineEntry | undefined {
  if ((file?.version_id ?? '') === before.versionId) return before;
  const hasArrived = file?.sha256 === askedSha256 && file.device_name === deviceName;
  return hasArrived ? { versionId: file.version_id, sha256: askedSha256, revision } : undefined;
}

/** Whether the cloud is in an earlier state than a sync has seen it. */
export const isRestored = ({ entries }: StoredNotes, { revision }: Pick<Side, 'revision'>) =>
  Object.values(entries).some((entry) => (entry.revision ?? 0) > revision);

/** What earlier syncs have agreed on, as far as it still counts. */
export function settleNotes(
  { entries, sent = {} }: StoredNotes,
  cloud: ReadonlyMap<string, CloudFile>,
  side: Side,
): Notes {
  const notes = new Map(Object.entries(entries));
  for (const [path, change] of Object.entries(sent)) {
    const entry = settle(change, cloud.get(path), side);
    if (entry?.versionId) notes.set(path, entry);
    else notes.delete(path);
  }
  // A cloud that went back to an earlier state has not deleted what it does not know yet.
  for (const [path, entry] of notes) if ((entry.revision ?? 0) > side.revision) notes.delete(path);
  return notes;
}

/**
 * Writes down what both sides hold in common. A file without a note is safe: where its texts differ, both stay. So none
 * may speak for a file while it is changed, nor for the copies on which whoever loses a text counts.
 */
export class SyncNotes {
  /** Copies of what has gone elsewhere, with their contents. They are noted once both sides were seen to hold them. */
  readonly copies = new Map<string, string>();
  readonly #before = new Map<string, BaselineEntry>();
  #waiting: BaselineChange[] = [];
  #last = Promise.resolve();
  #next?: Promise<void>;
  #timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly save: (changes: BaselineChange[]) => Promise<boolean>,
    private readonly known: Notes,
    stored: StoredNotes,
  ) {
    for (const path of new Set([...Object.keys(stored.entries), ...Object.keys(stored.sent ?? {})]))
      if (known.get(path) !== stored.entries[path]) this.note(path, known.get(path));
  }

  /** Nothing where neither side has the file. */
  note(path: string, entry = nothing): void {
    this.#waiting.push(entry.versionId ? { path, ...entry } : { path, sha256: '' });
    // A failure also reaches the next caller of `flush`.
    this.#timer ??= setTimeout(() => void this.flush().catch(() => {}), longestWaitMs);
  }

  /** Contents are about to lose one of their places: until the end, no note speaks for their copies. */
  #taken: ReadonlyMap<string, ReadonlySet<string>> = new Map();
  holdBack(taken: ReadonlyMap<string, ReadonlySet<string>>, changing: ReadonlySet<string>): void {
    this.#taken = taken;
    for (const [path, { sha256 }] of this.known) {
      if (!taken.has(sha256) || changing.has(path)) continue;
      this.copies.set(path, sha256);
      this.note(path);
    }
  }

  /** What the cloud has, too, may go from its place, now or the next time. What takes its place is not agreed on. */
  learn(path: string, copy: BaselineEntry): void {
    const entry = { ...copy, versionId: elsewhere };
    this.known.set(path, entry);
    this.note(path, entry);
  }

  /** Forgets a file before it is changed. What is sent keeps what was asked for; that is empty for nothing. */
  async forget(path: string, askedSha256?: string): Promise<void> {
    const before = this.known.get(path) ?? nothing;
    this.#before.set(path, before);
    if (askedSha256 !== undefined)
      this.#waiting.push({ path, sha256: '', sent: { ...before, askedSha256 } });
    else if (before.versionId) this.note(path);
    // Nothing speaks for it, and what else waits can wait on: all notes are written anew each time.
    else return;
    await this.flush();
  }

  /** Notes what both sides hold now: nothing when neither has the file. */
  agree(path: string, entry = nothing): void {
    const isCopy = this.#taken.has(entry.sha256);
    if (isCopy) this.copies.set(path, entry.sha256);
    else this.copies.delete(path);
    this.note(path, isCopy ? nothing : entry);
  }

  /** Whoever refused a change has left everything as it was, but for copies of the same text. */
  restore(path: string): void {
    const { sha256, ...before } = this.#before.get(path) ?? nothing;
    const places = this.#taken.get(sha256);
    const isCopy = places !== undefined && places.size > (places.has(path) ? 1 : 0);
    if (isCopy) this.copies.set(path, sha256);
    this.note(path, isCopy ? nothing : { sha256, ...before });
  }

  /** Writes what waits. What comes while that goes on is written together. */
  flush(): Promise<void> {
    if (this.#waiting.length === 0) return this.#last;
    this.#next ??= this.#last = this.#last.then(() => {
      this.#next = undefined;
      return this.#write();
    });
    return this.#next;
  }

  /** A path that cannot be noted is compared anew the next time. */
  async #write(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const changes = this.#waiting.splice(0).filter(isValidBaselineUpdate);
    for (const run of splitIntoChunks(changes, mostBaselineChanges))
      if (!(await this.save(run))) throw new SnapshotSyncError(notBound);
  }
}
