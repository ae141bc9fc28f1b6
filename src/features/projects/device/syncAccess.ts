import { sessionChanged } from '#transport/http/httpFailure.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import type { snapshotApi } from '../api.ts';
import type { DeviceIdentity } from './createDeviceChannel.ts';
import { ignoreMatcher } from './ignoreMatcher.ts';
import type { SyncBridge } from './syncBridge.ts';
import type { SnapshotSyncProgress, SnapshotSyncSummary } from './syncReport.ts';

/**
 * A reason to ask the user before a sync:
 *
 * - `giveToAll`: the first sync uploads files for all members.
 * - `giveIgnored`: the sync uploads files that a removed rule has ignored.
 * - `deleteForAll`: the sync deletes many files in the cloud.
 * - `removeHere`: the sync deletes many files in the folder.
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

/** Gives a sync access to the folder and to the service, and collects its result. */
export class SyncAccess {
  readonly summary: SnapshotSyncSummary = {
    uploaded: 0,
    downloaded: 0,
    deletedLocal: 0,
    deletedCloud: 0,
    conflicts: [],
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
}
