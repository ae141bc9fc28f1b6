import type { SnapshotChangeInput } from '../snapshotCalls.ts';
import type { BaselineWriter } from './baselineWriter.ts';
import type { BaselineEntry } from './syncBridge.ts';
import type { CloudFile } from './syncPlan.ts';
import { replaceableEntry } from './syncState.ts';
import type { BaselineEntries, StoredBaseline } from './validBaseline.ts';

/** The changes that the cloud has accepted. */
interface Accepted {
  written: readonly CloudFile[];
  deleted_paths: readonly string[];
}

/**
 * Changes the baseline during a sync. The entry of a file is deleted before the file is changed, and recorded again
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
    private readonly entries: BaselineEntries,
    /** Whether a file may become the last copy, because this sync removes its content from another path. */
    private readonly mayBeLastCopy: (path: string, sha256: string) => boolean,
    /** The revision of the project's files in the cloud. */
    public revision: number,
  ) {}

  /**
   * Replaces stored entries that are no longer valid, and deletes the entries of possible last copies. The files in
   * `changing` keep their entries until this sync changes them.
   */
  prepare({ entries, sent = {} }: StoredBaseline, changing: ReadonlySet<string>): void {
    for (const path of new Set([...Object.keys(entries), ...Object.keys(sent)]))
      if (this.entries.get(path) !== entries[path]) this.#setEntry(path, this.entries.get(path));
    for (const [path, entry] of this.entries)
      if (this.mayBeLastCopy(path, entry.sha256) && !changing.has(path))
        this.#setOrPostpone(path, entry);
  }

  /**
   * Changes a file in the folder. If the result isn't `ok`, the file is unchanged and keeps its entry. If `change`
   * throws, the file may have changed, so its entry stays deleted.
   */
  async changeLocalFile<Result extends { ok: boolean }>(
    path: string,
    change: () => Promise<Result>,
  ): Promise<Result> {
    // Without an entry, there is no reason to write the whole baseline now.
    if (this.entries.has(path)) {
      this.#setEntry(path);
      await this.writer.flush();
    }
    const result = await change();
    if (!result.ok) this.#restore(path);
    return result;
  }

  /**
   * Sends changes of files to the cloud. Files whose change is refused keep their entries. The requested changes are
   * stored before. If the response is lost, they show the next sync what has arrived.
   */
  async changeCloudFiles(
    changes: readonly SnapshotChangeInput[],
    send: () => Promise<Accepted>,
  ): Promise<Accepted> {
    for (const { path, put } of changes) {
      const before = { versionId: '', sha256: '', ...this.entries.get(path) };
      const sent = { ...before, askedSha256: put?.sha256 ?? '' };
      this.writer.add({ path, sha256: '', sent });
    }
    await this.writer.flush();
    const accepted = await send();
    const { written, deleted_paths } = accepted;
    const acceptedPaths = new Set([...written.map(({ path }) => path), ...deleted_paths]);
    for (const { path } of changes) if (!acceptedPaths.has(path)) this.#restore(path);
    for (const file of written) this.record(file.path, file);
    for (const path of deleted_paths) this.record(path);
    await this.writer.flush();
    return accepted;
  }

  /** Records that both sides now have this version. Without `file`, neither side has a file at this path. */
  record(path: string, file?: CloudFile): void {
    this.#setOrPostpone(path, file && this.#entryOf(file));
  }

  /**
   * Records that the cloud has the content of the local file in another place, so that the sync may replace the file.
   * If the user changes the file first, both versions are kept.
   */
  recordReplaceable(path: string, saved: CloudFile): void {
    const entry = replaceableEntry(this.#entryOf(saved));
    this.entries.set(path, entry);
    this.#setEntry(path, entry);
  }

  /** Records a file of `postponed` at the end of the sync. */
  recordPostponed(file: CloudFile): void {
    this.#setEntry(file.path, this.#entryOf(file));
  }

  /** Writes all changes that are not stored yet. */
  flush(): Promise<void> {
    return this.writer.flush();
  }

  #entryOf({ version_id: versionId, sha256 }: CloudFile): BaselineEntry {
    return { versionId, sha256, revision: this.revision };
  }

  #restore(path: string): void {
    this.#setOrPostpone(path, this.entries.get(path));
  }

  #setOrPostpone(path: string, entry?: BaselineEntry): void {
    const isPostponed = entry !== undefined && this.mayBeLastCopy(path, entry.sha256);
    if (isPostponed) this.postponed.set(path, entry.sha256);
    else this.postponed.delete(path);
    this.#setEntry(path, isPostponed ? undefined : entry);
  }

  /** Stores the entry of a path. Without an entry, the path is removed from the baseline. */
  #setEntry(path: string, entry?: BaselineEntry): void {
    this.writer.add(entry ? { path, ...entry } : { path, sha256: '' });
  }
}
