import type { LocalFailure } from './localTools.ts';

/** A file of the folder as it was found. */
export interface ScannedFile {
  path: string;
  sha256: string;
  sizeBytes: number;
  modifiedAt: number;
}

/** What both sides held at a path when they last agreed. */
export interface BaselineEntry {
  versionId: string;
  sha256: string;
  /** Of the cloud at that time. */
  revision?: number;
}

/** What the cloud was asked to hold in place of what both sides had in common. Whether it does, nobody knows yet. */
export interface SentChange extends BaselineEntry {
  /** Empty for nothing. */
  askedSha256: string;
}

/** Without a version, the path is forgotten. */
export interface BaselineChange {
  path: string;
  versionId?: string;
  sha256: string;
  revision?: number;
  /** Kept in place of what is forgotten. Older shells don't. */
  sent?: SentChange;
}

/** A version of the cloud that is to be written into the folder. */
export interface PullOrder {
  path: string;
  url: string;
  sha256: string;
  /** What the file there must still be; empty when there must be none. */
  expectedLocalSha256: string;
  /** Writes a copy beside the file, with this word in its name. */
  conflictLabel?: string;
  /** The folder whose name is taken by a file: it gets the word. */
  blockedAt?: string;
  /** Names that the copy can't have, in their loose form. */
  taken?: ReadonlySet<string>;
}

type Transfer = Promise<{ ok: true; path: string } | LocalFailure>;

/** What there is in the folder. */
export interface FolderScan {
  files: ScannedFile[];
  /** Left out because of their size. */
  tooLarge: string[];
  /** The folder was not read to its end. */
  truncated: boolean;
}

/** What keeps a project's folder and its copy in the cloud the same. */
export interface SyncBridge {
  /** The same for one sync, which belongs to the folder that the project has now: in another one it does nothing. */
  begin(projectId: string): Promise<SyncBridge>;
  scan(projectId: string): Promise<({ ok: true } & FolderScan) | LocalFailure>;
  /** Whether something has that name for the disk. What nobody can say anything about counts as there. */
  exists(projectId: string, path: string): Promise<boolean>;
  baseline(projectId: string): Promise<{
    entries: Record<string, BaselineEntry>;
    sent?: Record<string, SentChange>;
    lastSyncAt: number;
  }>;
  updateBaseline(
    projectId: string,
    changes: readonly BaselineChange[],
    lastSyncAt: number,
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
