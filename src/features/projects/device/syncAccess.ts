import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isLocalFile, movedFileOf } from '#models/projects/projectPaths.ts';
import type { snapshotApi } from '../api.ts';
import { localToolFailureKey } from '../failures.ts';
import type { DeviceIdentity } from './createDeviceChannel.ts';
import { ignoreMatcher } from './ignoreMatcher.ts';
import type { FolderScan, SyncBridge } from './syncBridge.ts';
import {
  SnapshotSyncError,
  type SnapshotSyncProgress,
  type SnapshotSyncSummary,
} from './syncReport.ts';

/**
 * A reason to ask the user before a sync: the first upload for all members, the upload of files that a removed rule has
 * ignored, or the deletion of many files.
 */
export type SyncDoubt = 'giveToAll' | 'giveIgnored' | 'deleteForAll' | 'removeHere';

export interface SnapshotSyncOptions {
  api: Pick<
    typeof snapshotApi,
    'listSnapshotFiles' | 'prepareSnapshotUpload' | 'commitSnapshot' | 'getSnapshotFileDownload'
  >;
  bridge: SyncBridge;
  deviceId: string;
  deviceName: string;
  platform?: DeviceIdentity['platform'];
  /** The project's rules for files that are not synced. */
  ignoreRules: readonly string[];
  /** The label in the names of conflict copies. */
  conflictLabel: string;
  /** Asks the user whether the sync may upload or delete this number of files. */
  confirm: (doubt: SyncDoubt, count: number) => Promise<boolean>;
  onProgress?: (progress: SnapshotSyncProgress) => void;
  newKey?: () => string;
  uploadConcurrency?: number;
}

/** The scan of a folder, without files that belong to one computer and files that the project's rules cover. */
export interface SharedScan extends FolderScan {
  /** Paths of files that a Mac has moved to iCloud. */
  movedOut: string[];
}

/** Gives a sync access to the folder and to the service, and collects its result. */
export class SyncAccess {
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
  /** Whether the project's ignore rules cover a path. */
  readonly isIgnored: (path: string) => boolean;
  readonly #isSameSession = sessionGuard();

  constructor(
    readonly projectId: string,
    readonly options: SnapshotSyncOptions,
  ) {
    this.isIgnored = ignoreMatcher(options.ignoreRules);
  }

  get bridge() {
    return this.options.bridge;
  }

  /** The requests to the service. Throws if the session has changed since the sync began. */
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

  /** Runs work on one file. If the work fails, the sync goes on with the other files. */
  async attempt<Result>(path: string, work: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await work();
    } catch {
      this.fail(path);
      return undefined;
    }
  }

  async scan(): Promise<SharedScan> {
    const scan = await this.bridge.scan(this.projectId);
    if (!scan.ok) throw new SnapshotSyncError(localToolFailureKey(scan.failure));
    // Some shells compare rules letter by letter, so they also return the files in "Secrets" if the rule is "secrets/".
    const found = scan.files.filter(({ path }) => !this.isIgnored(path));
    const files = found.filter(({ path }) => !isLocalFile(path));
    const tooLarge = scan.tooLarge.filter((path) => !isLocalFile(path) && !this.isIgnored(path));
    // Only a Mac uses such names for placeholders of files in iCloud. On other systems, they are ordinary files.
    const isMac = this.options.platform === 'macos';
    const movedOut = isMac ? found.flatMap(({ path }) => movedFileOf(path) ?? []) : [];
    return { ...scan, files, tooLarge, movedOut };
  }
}
