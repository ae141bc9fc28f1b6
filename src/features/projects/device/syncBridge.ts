import type { LocalFailure } from './localTools.ts';

/** A file in the folder at the time of the scan. */
export interface ScannedFile {
  path: string;
  sha256: string;
  sizeBytes: number;
  modifiedAt: number;
}

/** The version of a file that the folder and the cloud both had when they last agreed. */
export interface BaselineEntry {
  versionId: string;
  sha256: string;
  /** The revision of the project's files in the cloud at that time. */
  revision?: number;
}

/**
 * A change that was sent to the cloud, with the baseline entry before it. If the response is lost, the next sync finds
 * out whether the change has arrived.
 */
export interface SentChange extends BaselineEntry {
  /** The hash of the sent content, or an empty text if the file was to be deleted. */
  askedSha256: string;
}

/** A change of the baseline. Without a `versionId`, the entry of the path is deleted. */
export interface BaselineChange {
  path: string;
  versionId?: string;
  sha256: string;
  revision?: number;
  /** Stored when the entry is deleted because of a sent change. Older shells don't store this. */
  sent?: SentChange;
}

/** A request to download a version from the cloud into the folder. */
export interface PullOrder {
  path: string;
  url: string;
  sha256: string;
  /** The hash that the local file must still have. Empty if there must be no file. */
  expectedLocalSha256: string;
  /** If set, the download creates a conflict copy with this label in its name. */
  conflictLabel?: string;
  /** Names that the copy must not have, in the form of `looseName`. */
  taken?: ReadonlySet<string>;
}

type Transfer = Promise<{ ok: true; path: string } | LocalFailure>;

/** The files in a folder. */
export interface FolderScan {
  files: ScannedFile[];
  /** Paths of files that are too large to be synced. */
  tooLarge: string[];
  /** Whether the scan has stopped before the end of the folder. */
  truncated: boolean;
}

/** Access to a project's folder for syncing it with the cloud. */
export interface SyncBridge {
  /** Returns the access for a single sync, which fails if the project is bound to another folder during the sync. */
  begin(projectId: string): Promise<SyncBridge>;
  scan(projectId: string): Promise<({ ok: true } & FolderScan) | LocalFailure>;
  /** Whether the disk finds a file or folder at this path. Also true if this can't be checked. */
  exists(projectId: string, path: string): Promise<boolean>;
  baseline(projectId: string): Promise<{
    entries: Record<string, BaselineEntry>;
    sent?: Record<string, SentChange>;
    lastSyncAt: number;
    /** The ignore rules of the last completed sync and of all later ones. Older shells don't store them. */
    ignoreRules?: readonly string[];
  }>;
  updateBaseline(
    projectId: string,
    changes: readonly BaselineChange[],
    lastSyncAt: number,
    ignoreRules?: readonly string[],
  ): Promise<boolean>;
  upload(
    projectId: string,
    path: string,
    sha256: string,
    ticket: { url: string; fields: Record<string, string> },
  ): Transfer;
  pull(projectId: string, order: PullOrder): Transfer;
  trash(projectId: string, path: string, expectedSha256: string): Transfer;
}
