import type { BaselineWriter } from './baselineWriter.ts';
import type { BaselineEntries, StoredBaseline } from './validBaseline.ts';
import type { BaselineEntry } from './syncBridge.ts';
import { replaceableEntry } from './syncState.ts';

/**
 * Records the baseline during a sync. The entry of a file is deleted before the file is changed, and recorded again
 * after the change. If the sync is interrupted in between, the next sync finds no entry and keeps both versions.
 */
export class Baseline {
  /**
   * The hashes of files that may become the last copy of their content, by path. Another member may delete such a file
   * at the same time. A sync never deletes a local file that has no entry, so these files get their entries only at the
   * end of the sync.
   */
  readonly postponed = new Map<string, string>();

  constructor(
    private readonly writer: BaselineWriter,
    /** The entries of earlier syncs that are still valid. */
    private readonly known: BaselineEntries,
    /** Whether a file may become the last copy, because this sync removes its content from another path. */
    private readonly mayBeLastCopy: (path: string, sha256: string) => boolean,
  ) {}

  /**
   * Replaces stored entries that are no longer valid, and deletes the entries of possible last copies. The files in
   * `changing` keep their entries until this sync changes them.
   */
  prepare({ entries, sent = {} }: StoredBaseline, changing: ReadonlySet<string>): void {
    for (const path of new Set([...Object.keys(entries), ...Object.keys(sent)]))
      if (this.known.get(path) !== entries[path]) this.setEntry(path, this.known.get(path));
    for (const [path, entry] of this.known)
      if (this.mayBeLastCopy(path, entry.sha256) && !changing.has(path))
        this.afterAgreement(path, entry);
  }

  /** Deletes the entry of a file before the file is changed in the folder. */
  async beforeFolderChange(path: string): Promise<void> {
    // Without an entry, there is no reason to write the whole baseline now.
    if (!this.known.has(path)) return;
    this.setEntry(path);
    await this.writer.flush();
  }

  /**
   * Deletes the entry of a file before a change is sent to the cloud. `askedSha256` is the hash of the new content, or
   * an empty text for a deletion.
   */
  async beforeSending(path: string, askedSha256: string): Promise<void> {
    const sent = { versionId: '', sha256: '', ...this.known.get(path), askedSha256 };
    this.writer.add({ path, sha256: '', sent });
    await this.writer.flush();
  }

  /** Records that both sides now have the same version. Without an entry, neither side has the file. */
  afterAgreement(path: string, entry?: BaselineEntry): void {
    if (entry && this.mayBeLastCopy(path, entry.sha256)) {
      this.postponed.set(path, entry.sha256);
      this.setEntry(path);
    } else {
      this.postponed.delete(path);
      this.setEntry(path, entry);
    }
  }

  /** Restores the entry of a file after a change was refused, because the file is unchanged. */
  afterRefusal(path: string): void {
    this.afterAgreement(path, this.known.get(path));
  }

  /**
   * Records that the cloud has the content of the local file in another place. The sync may then replace the
   * file. If the user changes the file first, both versions are kept.
   */
  recordReplaceable(path: string, copy: BaselineEntry): void {
    const entry = replaceableEntry(copy);
    this.known.set(path, entry);
    this.setEntry(path, entry);
  }

  /** Records the entry of a path. Without an entry, the path is removed from the baseline. */
  setEntry(path: string, entry?: BaselineEntry): void {
    this.writer.add(entry ? { path, ...entry } : { path, sha256: '' });
  }

  /** Writes all changes that are not stored yet. */
  flush(): Promise<void> {
    return this.writer.flush();
  }
}
