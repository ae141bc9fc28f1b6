/*
 * Converts the versions of cloud files, and the totals of a project's snapshot, from protobuf
 * messages to plain records. The two mappers don't depend on each other and keep no state.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type SnapshotFile,
  SnapshotFileSource,
  type SnapshotState,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';

/** A version of a project's file in the cloud. */
export interface SnapshotFileRecord {
  path: string;
  version_id: string;
  sha256: string;
  size_bytes: number;
  /** Who has written this version. */
  source: WordOf<typeof SnapshotFileSource> | 'unknown';
  device_name: string;
  updated_at?: string;
}

export interface SnapshotStateRecord {
  /** A number that increases with every change. */
  revision: number;
  file_count: number;
  total_bytes: number;
  updated_at?: string;
}

/**
 * A source without a word becomes 'unknown' instead of an error, so one such file doesn't make the
 * mapping of a whole list fail.
 */
export const mapSnapshotFile = (file: SnapshotFile): SnapshotFileRecord => ({
  path: file.path,
  version_id: file.versionId,
  sha256: file.sha256,
  size_bytes: Number(file.sizeBytes),
  source: enumWord(SnapshotFileSource, file.source) ?? 'unknown',
  device_name: file.deviceName,
  updated_at: timestampToIso(file.updatedAt),
});

/**
 * Without a state, the revision and both totals are 0, so callers get a complete record either
 * way.
 */
export const mapSnapshotState = (state?: SnapshotState): SnapshotStateRecord => ({
  revision: Number(state?.revision ?? 0),
  file_count: Number(state?.fileCount ?? 0),
  total_bytes: Number(state?.totalBytes ?? 0),
  updated_at: timestampToIso(state?.updatedAt),
});
