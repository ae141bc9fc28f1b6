import { createHash, randomUUID } from 'node:crypto';
import { posix } from 'node:path';
import type { JsonValue } from '@bufbuild/protobuf';
import { timestampNow, type Timestamp } from '@bufbuild/protobuf/wkt';
import { isBelow, isLocalFile } from '#models/projects/projectPaths.ts';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import type { SnapshotChange } from '#schema/vorlane/project/v1/snapshot_commit_pb.ts';
import {
  ListSnapshotFilesResponseSchema,
  SnapshotFileSchema,
  type SnapshotFile,
  type SnapshotFileSource,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { HttpError } from '../core/httpError.ts';
import { Collection } from '../core/collection.ts';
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

const copiesIn = (state: State) =>
  new Collection(state, 'project_files', ListSnapshotFilesResponseSchema);

const versionsIn = (state: State) => state.table<StoredVersion>('project_versions');

const sizeOf = (files: SnapshotFile[]) => ({
  fileCount: BigInt(files.length),
  totalBytes: files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0n),
});

/** Returns the current files of a project in the cloud. */
export const projectSnapshot = (state: State, { project, owner }: OpenProject) =>
  copiesIn(state).find(owner, project.projectId);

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

/** Changes files. A file that has changed since the client read it is not overwritten, but returned as a conflict. */
export function changeSnapshot(
  { state, objects }: Store,
  open: OpenProject,
  changes: readonly Change[],
  { source, deviceName, updatedAt = timestampNow() }: Writer,
) {
  const { owner: uid, project } = open;
  const { projectId } = project;
  const copy = projectSnapshot(state, open);
  const files = new Map(copy?.files.map((file) => [file.path, file]));
  const written: SnapshotFile[] = [];
  const deletedPaths: string[] = [];
  const conflicts: { path: string; current?: SnapshotFile }[] = [];
  const versions = new Map<string, StoredVersion>();
  let isChanged = false;

  for (const { path, baseVersionId, change } of changes) {
    const current = files.get(path);
    const sha256 = change.case === 'put' ? change.value.sha256 : undefined;
    const content = sha256 ? objects.find(contentKey(open, sha256)) : undefined;
    // The client may repeat a request whose response was lost. The file then already has the wanted contents.
    if (current?.sha256 === sha256) {
      if (current) written.push(current);
      else deletedPaths.push(path);
    } else if ((current?.versionId ?? '') !== baseVersionId || !isSafePath(path)) {
      conflicts.push({ path, current });
    } else if (!sha256) {
      files.delete(path);
      deletedPaths.push(path);
      isChanged = true;
    } else if (!content) {
      throw new HttpError(
        409,
        'PROJECT_CONTENT_MISSING',
        `The contents of ${path} were not uploaded`,
      );
    } else {
      const fields = { path, versionId: randomUUID(), sha256, sizeBytes: BigInt(content.size) };
      const file = create(SnapshotFileSchema, { ...fields, source, deviceName, updatedAt });
      versions.set(file.versionId, { uid, projectId, file: toJson(SnapshotFileSchema, file) });
      files.set(path, file);
      written.push(file);
      isChanged = true;
    }
  }

  const all = [...files.values()];
  const changed = {
    revision: (copy?.state?.revision ?? 0n) + 1n,
    ...sizeOf(all),
    updatedAt,
  };
  const next = isChanged ? changed : copy?.state;
  const message = create(ListSnapshotFilesResponseSchema, { files: all, state: next });
  if (isChanged)
    state.transact(() => {
      for (const [id, version] of versions) versionsIn(state).put(id, version);
      copiesIn(state).put(uid, projectId, message);
    });
  return { written, deletedPaths, conflicts, state: next };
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
  await objects.forget(folderOf(owner, projectId));
  copiesIn(state).delete(owner, projectId);
  await versionsIn(state).deleteWhereInSteps(owner, (version) => version.projectId === projectId);
}
