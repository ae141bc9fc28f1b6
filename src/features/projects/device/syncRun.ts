import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isLocalFile, movedFileOf } from '#models/projects/projectPaths.ts';
import type { snapshotApi } from '../api.ts';
import { localToolFailureKey } from '../failures.ts';
import type { SnapshotStateRecord } from '../snapshotRecords.ts';
import type { CloudFile } from './compareSnapshot.ts';
import type { DeviceIdentity } from './createDeviceChannel.ts';
import type { BaselineEntry, FolderScan, SyncBridge } from './syncBridge.ts';
import {
  SnapshotSyncError,
  type SnapshotSyncProgress,
  type SnapshotSyncSummary,
} from './syncReport.ts';
import type { SyncNotes } from './syncNotes.ts';

/**
 * What a sync does only when its user wants it: give a folder to all members for the first time, take from them what it has
 * lost, or from it what the cloud has lost.
 */
export type SyncDoubt = 'giveToAll' | 'deleteForAll' | 'removeHere';

export interface SnapshotSyncOptions {
  api: Pick<
    typeof snapshotApi,
    'listSnapshotFiles' | 'prepareSnapshotUpload' | 'commitSnapshot' | 'getSnapshotFileDownload'
  >;
  bridge: SyncBridge;
  deviceId: string;
  deviceName: string;
  platform?: DeviceIdentity['platform'];
  /** The word in the names of conflict copies. */
  conflictLabel: string;
  /** Asks whether so many files may go there, or from there. */
  confirm: (doubt: SyncDoubt, count: number) => Promise<boolean>;
  onProgress?: (progress: SnapshotSyncProgress) => void;
  newKey?: () => string;
  uploadConcurrency?: number;
}

/** What one sync knows of both sides, and what it has done. */
export class SyncRun {
  readonly summary: SnapshotSyncSummary = {
    uploaded: 0,
    downloaded: 0,
    deletedLocal: 0,
    deletedCloud: 0,
    conflicts: [],
    renamed: [],
    tooLarge: [],
    truncated: false,
    failed: [],
  };
  notes!: SyncNotes;
  /** The hashes of the folder's files as they were found, by path. */
  found: ReadonlyMap<string, string> = new Map();
  /** The same by the names that the cloud has for them. */
  scanned = new Map<string, string>();
  leftOut: ReadonlySet<string> = new Set();
  /** A copy with the name of what others have would not reach them, or pass for it later. */
  taken = new Set<string>();
  /** Contents that leave the folder only once the cloud has them in another place. */
  onlySent = new Set<string>();
  readonly #isSameSession = sessionGuard();
  #revision = 0;

  constructor(
    readonly projectId: string,
    readonly options: SnapshotSyncOptions,
  ) {}

  get bridge() {
    return this.options.bridge;
  }

  /** The calls, as long as they are made for the user who began. */
  get api() {
    if (!this.#isSameSession()) throw sessionChanged();
    return this.options.api;
  }

  report(phase: SnapshotSyncProgress['phase'], done = 0, total = 0): void {
    this.options.onProgress?.({ phase, done, total });
  }

  fail(path: string): void {
    this.summary.failed.push(path);
  }

  /** What goes wrong with one file does not stop the others. */
  async attempt<Result>(path: string, work: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await work();
    } catch {
      this.fail(path);
      return undefined;
    }
  }

  async scan(): Promise<FolderScan & { movedOut: string[] }> {
    const scan = await this.bridge.scan(this.projectId);
    if (!scan.ok) throw new SnapshotSyncError(localToolFailureKey(scan.failure));
    const isShared = (path: string) => !isLocalFile(path);
    const files = scan.files.filter(({ path }) => isShared(path));
    // On other systems, such a name is that of an ordinary file.
    const isMac = this.options.platform === 'macos';
    const movedOut = isMac ? scan.files.flatMap(({ path }) => movedFileOf(path) ?? []) : [];
    return { ...scan, files, tooLarge: scan.tooLarge.filter(isShared), movedOut };
  }

  /** Takes note of the state in which the cloud is now. */
  follow(state: SnapshotStateRecord): void {
    this.#revision = state.revision;
    this.summary.state = state;
  }

  entryOf({ version_id: versionId, sha256 }: CloudFile): BaselineEntry {
    return { versionId, sha256, revision: this.#revision };
  }

  agree(path: string, file?: CloudFile): void {
    this.notes.agree(path, file && this.entryOf(file));
  }
}
