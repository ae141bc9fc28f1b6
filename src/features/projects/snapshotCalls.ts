import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  CommitSnapshotRequestSchema,
  CommitSnapshotResponseSchema,
  PrepareSnapshotUploadRequestSchema,
  PrepareSnapshotUploadResponseSchema,
  type SnapshotChangeSchema,
} from '#schema/vorlane/project/v1/snapshot_commit_pb.ts';
import {
  ListSnapshotFilesResponseSchema,
  ReadSnapshotFileRequestSchema,
  ReadSnapshotFileResponseSchema,
  SnapshotFileDownloadSchema,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { mapSnapshotFile, mapSnapshotState } from './snapshotRecords.ts';

/** Loads a page of the list of a project's files in the cloud. */
export const listSnapshotFiles = (projectId: string, pageToken?: string) =>
  apiCall('GET', path`/projects/${projectId}/snapshot/files`, {
    query: { page_size: 5000, page_token: pageToken },
    reply: ListSnapshotFilesResponseSchema,
    read: ({ files, nextPageToken, state }) => ({
      ...toCursorPage(files.map(mapSnapshotFile), { nextPageToken }),
      state: mapSnapshotState(state),
    }),
  });

export interface SnapshotContent {
  sha256: string;
  size_bytes: number;
}

const mapContent = ({ sha256, size_bytes }: SnapshotContent) => ({
  sha256,
  sizeBytes: BigInt(size_bytes),
});

/** Returns upload URLs for the contents that the service doesn't have yet. */
export const prepareSnapshotUpload = (projectId: string, items: readonly SnapshotContent[]) =>
  apiCall('POST', path`/projects/${projectId}/snapshot:prepareUpload`, {
    body: messageBody(PrepareSnapshotUploadRequestSchema, {
      projectId,
      items: items.map(mapContent),
    }),
    reply: PrepareSnapshotUploadResponseSchema,
    read: ({ tickets, presentSha256 }) => ({
      tickets: tickets.map(({ sha256, uploadUrl, formFields }) => ({
        sha256,
        upload_url: uploadUrl,
        form_fields: formFields,
      })),
      present_sha256: presentSha256,
    }),
  });

export interface SnapshotChangeInput {
  path: string;
  /** The version that is replaced. Empty for a new file. */
  base_version_id: string;
  /** The new content. Undefined to delete the file. */
  put?: SnapshotContent;
}

function mapChange(input: SnapshotChangeInput): MessageInitShape<typeof SnapshotChangeSchema> {
  const change = input.put
    ? { case: 'put' as const, value: mapContent(input.put) }
    : { case: 'delete' as const, value: {} };
  return { path: input.path, baseVersionId: input.base_version_id, change };
}

/** Changes files in the cloud. To repeat a request without changing the files twice, pass the same key. */
export const commitSnapshot = (
  projectId: string,
  deviceId: string,
  key: string,
  changes: readonly SnapshotChangeInput[],
) =>
  apiCall('POST', path`/projects/${projectId}/snapshot:commit`, {
    body: messageBody(CommitSnapshotRequestSchema, {
      projectId,
      deviceId,
      idempotency: { key },
      changes: changes.map(mapChange),
    }),
    reply: CommitSnapshotResponseSchema,
    read: ({ written, deletedPaths, conflicts, state }) => ({
      written: written.map(mapSnapshotFile),
      deleted_paths: deletedPaths,
      conflicts: conflicts.map((conflict) => ({
        path: conflict.path,
        current: conflict.current && mapSnapshotFile(conflict.current),
      })),
      state: mapSnapshotState(state),
    }),
  });

export const getSnapshotFileDownload = (projectId: string, versionId: string) =>
  apiCall('GET', path`/projects/${projectId}/snapshot/versions/${versionId}:download`, {
    reply: SnapshotFileDownloadSchema,
    read: ({ file, downloadUrl }) => ({
      file: file && mapSnapshotFile(file),
      download_url: downloadUrl,
    }),
  });

/** Reads a part of a file's text. If `maxChars` is 0, the service chooses the length. */
export const readSnapshotFile = (projectId: string, filePath: string, offset = 0, maxChars = 0) =>
  apiCall('POST', path`/projects/${projectId}/snapshot:read`, {
    body: messageBody(ReadSnapshotFileRequestSchema, {
      projectId,
      path: filePath,
      offset: BigInt(Math.max(0, Math.floor(offset))),
      maxChars,
    }),
    reply: ReadSnapshotFileResponseSchema,
    read: ({ file, content, totalChars, nextOffset }) => ({
      file: file && mapSnapshotFile(file),
      content,
      total_chars: Number(totalChars),
      /** -1 at the end of the text. */
      next_offset: Number(nextOffset),
    }),
  });
