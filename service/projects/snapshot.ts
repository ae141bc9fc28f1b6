import { createHash, randomUUID } from 'node:crypto';
import { posix } from 'node:path';
import type { JsonValue } from '@bufbuild/protobuf';
import { timestampNow, type Timestamp } from '@bufbuild/protobuf/wkt';
import { isBelow, isLocalFile } from '#models/projects/projectPaths.ts';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import type { SnapshotChange } from '#schema/vorlane/project/v1/snapshot_commit_pb.ts';
import {
  type ListSnapshotFilesResponse,
  ListSnapshotFilesResponseSchema,
  SnapshotFileSchema,
  type SnapshotFile,
  type SnapshotFileSource,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import type { State } from '../core/state.ts';
import type { Store } from '../store.ts';
import type { OpenProject } from './access.ts';

/** Origin and time of a change. */
interface Writer {
  source: SnapshotFileSource;
  deviceName?: string;
  updatedAt?: Timestamp;
}

/** A version of a file. Old versions are stored until the project is deleted, because clients may still read them. */
interface StoredVersion {
  uid: number;
  projectId: string;
  file: JsonValue;
}

type Change = Pick<SnapshotChange, 'path' | 'baseVersionId' | 'change'>;

const snapshotsIn = (state: State) =>
  new Collection(state, 'project_files', ListSnapshotFilesResponseSchema);

const versionsIn = (state: State) => state.table<StoredVersion>('project_versions');

const sizeOf = (files: SnapshotFile[]) => ({
  fileCount: BigInt(files.length),
  totalBytes: files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0n),
});

/** Returns the current files of a project in the cloud. */
export const projectSnapshot = (state: State, { project, owner }: OpenProject) =>
  snapshotsIn(state).find(owner, project.projectId);

const folderOf = (owner: number, projectId: string) => `${owner}/projects/${projectId}/`;

/** Returns the key of contents in the object store. Files with the same contents share a key. */
export const contentKey = ({ owner, project }: OpenProject, sha256: string) =>
  folderOf(owner, project.projectId) + sha256;

export function getVersion(state: State, { project }: OpenProject, versionId: string) {
  const found = versionsIn(state).get(versionId);
  if (found?.projectId === project.projectId) return fromJson(SnapshotFileSchema, found.file);
  throw new HttpError(404, 'PROJECT_FILE_NOT_FOUND', 'There is no such file');
}

/** Whether a path stays inside the project's folder on every computer, and belongs to a file that all members share. */
const isSafePath = (path: string) => path.length <= 1024 && isBelow(path) && !isLocalFile(path);

/** Returns what has to be done for a change. `sha256` is the digest of the new contents, or undefined for a deletion. */
function decide(
  { path, baseVersionId }: Change,
  current: SnapshotFile | undefined,
  sha256: string | undefined,
): 'nothing' | 'refuse' | 'write' | 'delete' {
  // The client may repeat a request whose response was lost. The file then already has the new contents.
  if (current?.sha256 === sha256) return 'nothing';
  if ((current?.versionId ?? '') !== baseVersionId || !isSafePath(path)) return 'refuse';
  return sha256 ? 'write' : 'delete';
}

/** Changes files. A file that has changed since the client read it is not overwritten, but returned as a conflict. */
export function changeSnapshot(
  { state, objects }: Store,
  open: OpenProject,
  changes: readonly Change[],
  { source, deviceName, updatedAt = timestampNow() }: Writer,
) {
  const snapshot = projectSnapshot(state, open);
  const files = new Map(snapshot?.files.map((file) => [file.path, file]));
  const written: SnapshotFile[] = [];
  const deletedPaths: string[] = [];
  const conflicts: { path: string; current?: SnapshotFile }[] = [];
  const newVersions: SnapshotFile[] = [];
  let isChanged = false;

  /** Returns a new version of a file, whose contents the client has uploaded before. */
  function newVersion(path: string, sha256: string) {
    const content = objects.find(contentKey(open, sha256));
    if (!content)
      throw new HttpError(
        409,
        'PROJECT_CONTENT_MISSING',
        `The contents of ${path} were not uploaded`,
      );
    const fields = { path, versionId: randomUUID(), sha256, sizeBytes: BigInt(content.size) };
    return create(SnapshotFileSchema, { ...fields, source, deviceName, updatedAt });
  }

  for (const change of changes) {
    const { path } = change;
    const current = files.get(path);
    const sha256 = change.change.case === 'put' ? change.change.value.sha256 : undefined;
    const action = decide(change, current, sha256);
    if (action === 'refuse') {
      conflicts.push({ path, current });
      continue;
    }
    isChanged ||= action !== 'nothing';
    if (action === 'write') {
      const file = newVersion(path, sha256!);
      newVersions.push(file);
      files.set(path, file);
    }
    if (action === 'delete') files.delete(path);
    const file = files.get(path);
    if (file) written.push(file);
    else deletedPaths.push(path);
  }

  if (!isChanged) return { written, deletedPaths, conflicts, state: snapshot?.state };
  const nextFiles = [...files.values()];
  const revision = (snapshot?.state?.revision ?? 0n) + 1n;
  const next = create(ListSnapshotFilesResponseSchema, {
    files: nextFiles,
    state: { revision, ...sizeOf(nextFiles), updatedAt },
  });
  saveSnapshot(state, open, next, newVersions);
  return { written, deletedPaths, conflicts, state: next.state };
}

function saveSnapshot(
  state: State,
  { owner: uid, project: { projectId } }: OpenProject,
  snapshot: ListSnapshotFilesResponse,
  newVersions: SnapshotFile[],
) {
  state.transact(() => {
    for (const version of newVersions) {
      const file = toJson(SnapshotFileSchema, version);
      versionsIn(state).put(version.versionId, { uid, projectId, file });
    }
    snapshotsIn(state).put(uid, projectId, snapshot);
  });
}

/** Returns a path that no file has yet, such as "Tides 2.md" if there is already a "tides.md". */
function freePath(files: readonly SnapshotFile[], path: string) {
  const takenPaths = new Set(files.map((file) => file.path.toLowerCase()));
  const { dir, name, ext } = posix.parse(path);
  let free = path;
  for (let number = 2; takenPaths.has(free.toLowerCase()); number += 1)
    free = posix.join(dir, `${name} ${number}${ext}`);
  return free;
}

/** Adds a text file to a project in the cloud. Existing files are never replaced. */
export async function addProjectFile(
  store: Store,
  open: OpenProject,
  { path, text, ...writer }: Writer & { path: string; text: string },
) {
  const bytes = Buffer.from(text);
  const sha256 = createHash('sha256').update(bytes).digest('hex');
  await store.objects.put(contentKey(open, sha256), 'text/plain; charset=utf-8', bytes);
  const value = { sha256, sizeBytes: BigInt(bytes.length) };
  const free = freePath(projectSnapshot(store.state, open)?.files ?? [], path);
  const change = { path: free, baseVersionId: '', change: { case: 'put', value } } as Change;
  const { conflicts } = changeSnapshot(store, open, [change], writer);
  if (conflicts.length > 0) {
    throw new HttpError(400, 'INVALID_ARGUMENT', `${path} is no path below the project's folder`);
  }
}

/** Deletes all versions of a project's files, without blocking the service. */
export async function deleteSnapshot({ state, objects }: Store, owner: number, projectId: string) {
  await objects.deleteLargeFolder(folderOf(owner, projectId));
  snapshotsIn(state).delete(owner, projectId);
  await versionsIn(state).deleteWhereInSteps(owner, (version) => version.projectId === projectId);
}
