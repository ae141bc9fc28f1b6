import type { BaselineWriter } from './baselineWriter.ts';
import type { Notes, StoredNotes } from './settleNotes.ts';
import type { BaselineEntry } from './syncBridge.ts';
import type { TakenAway } from './syncPlan.ts';
import { elsewhere } from './syncState.ts';

const nothing: BaselineEntry = { versionId: '', sha256: '' };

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
  /** The paths from which this sync removes a content, by the hash of the content. */
  readonly #taken = new Map<string, Set<string>>();
  /** The entries of changed files before the change. */
  readonly #before = new Map<string, BaselineEntry>();

  constructor(
    private readonly writer: BaselineWriter,
    /** The baseline entries that are still valid. */
    private readonly known: Notes,
  ) {}

  /** Replaces stored entries that are no longer valid. */
  correct({ entries, sent = {} }: StoredNotes): void {
    for (const path of new Set([...Object.keys(entries), ...Object.keys(sent)]))
      if (this.known.get(path) !== entries[path]) this.note(path, this.known.get(path));
  }

  /**
   * Deletes the entries of files whose content this sync removes from other paths. If the sync also changes such a
   * file, its entry stays until that change. Files in `onlySent` may stay unchanged, so their entries are deleted, too.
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

  /** Records the entry of a path. Without an entry, the path is removed from the baseline. */
  note(path: string, entry = nothing): void {
    this.writer.add(entry.versionId ? { path, ...entry } : { path, sha256: '' });
  }

  /** Records that the cloud has this content under another path, so that the local file may be replaced. */
  noteElsewhere(path: string, copy: BaselineEntry): void {
    const entry = { ...copy, versionId: elsewhere };
    this.known.set(path, entry);
    this.note(path, entry);
  }

  /** Deletes the entry of a file before the file is changed in the folder. */
  async forget(path: string): Promise<void> {
    const before = this.#remember(path);
    // Without an entry, there is no reason to write the whole baseline now.
    if (!before.versionId) return;
    this.note(path);
    await this.writer.flush();
  }

  /**
   * Deletes the entry of a file before the change is sent to the cloud. `askedSha256` is the hash of the new content, or
   * an empty text for a deletion.
   */
  async forgetSent(path: string, askedSha256: string): Promise<void> {
    const sent = { ...this.#remember(path), askedSha256 };
    this.writer.add({ path, sha256: '', sent });
    await this.writer.flush();
  }

  #remember(path: string): BaselineEntry {
    const before = this.known.get(path) ?? nothing;
    this.#before.set(path, before);
    return before;
  }

  /** Records that both sides now have the same version. Without an entry, neither side has the file. */
  agree(path: string, entry = nothing): void {
    const places = this.#taken.get(entry.sha256);
    const isCopy = places !== undefined && places.size > (places.has(path) ? 1 : 0);
    if (isCopy) this.copies.set(path, entry.sha256);
    else this.copies.delete(path);
    this.note(path, isCopy ? nothing : entry);
  }

  /** Restores the entry of a file after a change was refused, because the file is unchanged. */
  restore(path: string): void {
    this.agree(path, this.#before.get(path));
  }

  /** Writes all changes that are not stored yet. */
  flush(): Promise<void> {
    return this.writer.flush();
  }
}
