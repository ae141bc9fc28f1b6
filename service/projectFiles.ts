import { randomUUID } from 'node:crypto';
import { timestampNow, type Timestamp } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ListSnapshotFilesResponseSchema,
  SnapshotFileSchema,
  type SnapshotFileSource,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import type { State } from './ground/state.ts';
import { Shelf } from './ground/shelf.ts';
import type { Store } from './store.ts';

/** What a project's copy in the cloud holds, by the id of the project. */
export const projectFilesOf = (state: State) =>
  new Shelf(state, 'project_files', ListSnapshotFilesResponseSchema);

interface NewFile {
  path: string;
  text: string;
  source: SnapshotFileSource;
  deviceName?: string;
  updatedAt?: Timestamp;
}

/** Puts a text into a project's copy in the cloud, in place of an earlier version. */
export async function putProjectFile(
  { state, objects }: Store,
  uid: number,
  projectId: string,
  { path, text, source, deviceName, updatedAt = timestampNow() }: NewFile,
) {
  const versionId = randomUUID();
  const key = `${uid}/projects/${projectId}/${versionId}`;
  const { sha256, size } = await objects.put(key, 'text/plain; charset=utf-8', Buffer.from(text));
  const shelf = projectFilesOf(state);
  const copy = shelf.find(uid, projectId);
  const others = copy?.files.filter((file) => file.path !== path) ?? [];
  const about = { path, versionId, sha256, sizeBytes: BigInt(size) };
  const files = [
    ...others,
    create(SnapshotFileSchema, { ...about, source, deviceName, updatedAt }),
  ];
  const totalBytes = files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0n);
  const revision = (copy?.state?.revision ?? 0n) + 1n;
  const now = { revision, fileCount: BigInt(files.length), totalBytes, updatedAt };
  shelf.put(uid, projectId, create(ListSnapshotFilesResponseSchema, { files, state: now }));
}
