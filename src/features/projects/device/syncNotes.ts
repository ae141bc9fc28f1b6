import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import { localToolFailureKey } from '../failures.ts';
import type { CloudFile, TakenAway } from './syncPlan.ts';
import { SnapshotSyncError } from './syncReport.ts';
import type { BaselineChange, BaselineEntry, SentChange, SyncBridge } from './syncBridge.ts';
import { elsewhere, isValidBaselineUpdate, mostBaselineChanges } from './syncState.ts';

type StoredNotes = Awaited<ReturnType<SyncBridge['baseline']>>;
export type Notes = Map<string, BaselineEntry>;

interface Side {
  /** The revision of the project's files in the cloud. */
  revision: number;
  /** The name of this computer in the cloud. */
  deviceName: string;
}

const nothing: BaselineEntry = { versionId: '', sha256: '' };
/** The shell always writes the whole baseline, so changes within this time are written together. */
const longestWaitMs = 1000;
const notBound = localToolFailureKey('project_not_bound');

/**
 * Returns the valid baseline entry after the response to a sent change was lost. Returns undefined if another member
 * has changed the file in the meantime.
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

/** Whether the cloud was reset to an earlier revision than the baseline. */
export const isRestored = ({ entries }: StoredNotes, { revision }: Pick<Side, 'revision'>) =>
  Object.values(entries).some((entry) => (entry.revision ?? 0) > revision);

/** Returns the baseline entries of earlier syncs that are still valid. */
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
  // If the cloud was reset to an earlier state, delete the entries of newer files. Otherwise, these files would count
  // as deleted in the cloud.
  for (const [path, entry] of notes) if ((entry.revision ?? 0) > side.revision) notes.delete(path);
  return notes;
}

/**
 * Records the baseline. The entry of a file is deleted before the file is changed, so that an interrupted sync keeps
 * both versions.
 */
export class SyncNotes {
  /**
   * The hashes of files whose content this sync removes from other paths, by path. These files get an entry only at the
   * end of the sync.
   */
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

  /** Records the entry of a path. Without an entry, the path is removed from the baseline. */
  note(path: string, entry = nothing): void {
    this.#waiting.push(entry.versionId ? { path, ...entry } : { path, sha256: '' });
    // Ignore the error here, because the next call of `flush` throws it, too.
    this.#timer ??= setTimeout(() => void this.flush().catch(() => {}), longestWaitMs);
  }

  /** The paths from which this sync removes a content, by the hash of the content. */
  readonly #taken = new Map<string, Set<string>>();

  /**
   * Deletes the entries of files whose content this sync removes from other paths. The entry of a file that the sync
   * changes itself stays until then. Files in `onlySent` may stay unchanged.
   */
  holdBack({ fromCloud, fromFolder }: TakenAway, onlySent: ReadonlySet<string>): void {
    for (const [path, sha256] of [...fromCloud, ...fromFolder])
      if (sha256) this.#taken.set(sha256, (this.#taken.get(sha256) ?? new Set()).add(path));
    const isChanging = (path: string) =>
      fromCloud.has(path) || (fromFolder.has(path) && !onlySent.has(fromFolder.get(path) ?? ''));
    for (const [path, { sha256 }] of this.known) {
      if (!this.#taken.has(sha256) || isChanging(path)) continue;
      this.copies.set(path, sha256);
      this.note(path);
    }
  }

  /** Records that the cloud has this content under another path, so that the local file may be replaced. */
  learn(path: string, copy: BaselineEntry): void {
    const entry = { ...copy, versionId: elsewhere };
    this.known.set(path, entry);
    this.note(path, entry);
  }

  /**
   * Deletes the entry of a file before the file is changed. If the change is sent to the cloud, `askedSha256` is the
   * hash of the new content, or an empty text for a deletion.
   */
  async forget(path: string, askedSha256?: string): Promise<void> {
    const before = this.known.get(path) ?? nothing;
    this.#before.set(path, before);
    if (askedSha256 !== undefined)
      this.#waiting.push({ path, sha256: '', sent: { ...before, askedSha256 } });
    else if (before.versionId) this.note(path);
    // There is no entry to delete, so don't write the whole baseline now.
    else return;
    await this.flush();
  }

  /** Records that both sides now have the same version. Without an entry, neither side has the file. */
  agree(path: string, entry = nothing): void {
    const isCopy = this.#taken.has(entry.sha256);
    if (isCopy) this.copies.set(path, entry.sha256);
    else this.copies.delete(path);
    this.note(path, isCopy ? nothing : entry);
  }

  /** Restores the entry of a file after a change was refused, because the file is unchanged. */
  restore(path: string): void {
    const { sha256, ...before } = this.#before.get(path) ?? nothing;
    const places = this.#taken.get(sha256);
    const isCopy = places !== undefined && places.size > (places.has(path) ? 1 : 0);
    if (isCopy) this.copies.set(path, sha256);
    this.note(path, isCopy ? nothing : { sha256, ...before });
  }

  /** Writes the waiting changes. Changes that are added during a write are written together after it. */
  flush(): Promise<void> {
    if (this.#waiting.length === 0) return this.#last;
    this.#next ??= this.#last = this.#last.then(() => {
      this.#next = undefined;
      return this.#write();
    });
    return this.#next;
  }

  /**
   * Writes the waiting changes. A path that the shell can't store gets no entry, and is compared again in the next
   * sync.
   */
  async #write(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const changes = this.#waiting.splice(0).filter(isValidBaselineUpdate);
    for (const run of splitIntoChunks(changes, mostBaselineChanges))
      if (!(await this.save(run))) throw new SnapshotSyncError(notBound);
  }
}
