import { limitConcurrency } from '#base/limitConcurrency.ts';
import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import type { snapshotApi } from '../api.ts';
import type { SnapshotContent } from '../snapshotCalls.ts';
import { commitChanges } from './commitChanges.ts';
import type { SyncPlan, Upload } from './syncPlan.ts';
import { isConflictCopy } from './conflictCopy.ts';
import { downloadCopy } from './downloadFile.ts';
import { planNameCollisions } from './planNameCollisions.ts';
import { looseName } from './sameName.ts';
import type { FolderScan, SyncBridge } from './syncBridge.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { SyncRun } from './syncRun.ts';

type Preparation = Awaited<ReturnType<typeof snapshotApi.prepareSnapshotUpload>>;

interface Sending {
  /** Returns upload URLs for the contents that the cloud doesn't have yet. */
  prepare: (contents: SnapshotContent[]) => Promise<Preparation>;
  send: (
    file: Upload['file'],
    ticket: Preparation['tickets'][number],
  ) => ReturnType<SyncBridge['upload']>;
  atOnce: number;
  onProgress: (done: number, total: number) => void;
}

const contentsPerRequest = 200;

/**
 * Uploads each content once, even if several files have it. Returns the hashes of contents that could not be uploaded.
 */
async function sendContents(
  files: readonly Upload['file'][],
  { prepare, send, atOnce, onProgress }: Sending,
): Promise<Set<string>> {
  const contents = new Map<string, Upload['file']>();
  for (const file of files) if (!contents.has(file.sha256)) contents.set(file.sha256, file);
  const missing = new Set(contents.keys());
  const inTurn = limitConcurrency(atOnce);
  let done = 0;

  for (const run of splitIntoChunks([...contents.values()], contentsPerRequest)) {
    const items = run.map(({ sha256, sizeBytes }) => ({ sha256, size_bytes: sizeBytes }));
    const { tickets, present_sha256: present } = await prepare(items);
    for (const sha256 of present) missing.delete(sha256);
    onProgress((done += present.length), contents.size);
    await Promise.all(
      tickets.map(async (ticket) => {
        const file = contents.get(ticket.sha256);
        if (!file) return;
        const { ok } = await inTurn(() => send(file, ticket));
        if (ok) missing.delete(file.sha256);
        onProgress((done += 1), contents.size);
      }),
    );
  }
  return missing;
}

type Changes = Pick<SyncPlan, 'uploads' | 'cloudDeletions'>;

const copiesAtOnce = 4;

/** Sends the changes in the folder to the cloud. */
export async function sendChanges(run: SyncRun, plan: SyncPlan): Promise<void> {
  const arrived = await upload(run, plan.uploads);
  if (arrived.length + plan.cloudDeletions.length === 0) return;
  const { uploads, cloudDeletions } = await rescan(run, { ...plan, uploads: arrived });
  const { mustGoFirst } = planNameCollisions(
    uploads.map(({ file }) => file.path),
    [],
  );
  const there = await change(run, {
    uploads,
    cloudDeletions: cloudDeletions.filter(({ path }) => mustGoFirst(path)),
  });
  // A file that seems deleted may have been renamed. So delete the old file in the cloud only after all new files have
  // arrived.
  if (!plan.uploads.every(({ file, base }) => base || there.has(file.path))) return;
  const others = cloudDeletions.filter(({ path }) => !mustGoFirst(path));
  await commitChanges(run, [], others);
}

/** Uploads the contents of files. Returns the files whose content has arrived. */
export async function upload(access: SyncAccess, uploads: Upload[]): Promise<Upload[]> {
  const { bridge, projectId, options } = access;
  const missing = await sendContents(
    uploads.map(({ file }) => file),
    {
      prepare: (contents) => access.api.prepareSnapshotUpload(projectId, contents),
      send: ({ path, sha256 }, { upload_url: url, form_fields: fields }) =>
        bridge.upload(projectId, path, sha256, { url, fields }),
      atOnce: options.uploadConcurrency ?? 4,
      onProgress: (done, total) => access.report('uploading', done, total),
    },
  );
  for (const { file } of uploads) if (missing.has(file.sha256)) access.fail(file.path);
  return uploads.filter(({ file }) => !missing.has(file.sha256));
}

/** Scans the folder again, and leaves out files that have changed since the first scan. */
async function rescan(run: SyncRun, { uploads, cloudDeletions }: Changes): Promise<Changes> {
  const hashesOf = ({ files }: FolderScan) =>
    new Map(files.map(({ path, sha256 }) => [path, sha256]));
  const before = hashesOf(run.sides.diskScan);
  const now = hashesOf(await run.scan());
  const changed = new Set(
    [...new Set([...before.keys(), ...now.keys()])]
      .filter((path) => before.get(path) !== now.get(path))
      .map(looseName),
  );
  const isChanged = (path: string) => changed.has(looseName(path));
  const there = new Set([...now.keys()].map(looseName));
  for (const path of [
    ...uploads.map(({ file }) => file.path),
    ...cloudDeletions.map((each) => each.path),
  ])
    if (isChanged(path) && there.has(looseName(path))) run.fail(path);
  return {
    uploads: uploads.filter(({ file }) => !isChanged(file.path)),
    cloudDeletions: cloudDeletions.filter(({ path }) => !isChanged(path)),
  };
}

/**
 * Sends changes to the cloud, after saving its conflicting versions as copies. Returns the paths where the cloud now
 * has the wanted content.
 */
async function change(run: SyncRun, { uploads, cloudDeletions }: Changes): Promise<Set<string>> {
  const inTurn = limitConcurrency(copiesAtOnce);
  const copies = new Map<Upload, Upload | undefined>();
  await Promise.all(
    uploads.map(async (upload) => {
      const { file, keepAsCopy } = upload;
      if (!keepAsCopy) return;
      // An interrupted sync may have already created the copy.
      const left = uploads.find(
        (other) =>
          !other.base &&
          other.file.sha256 === keepAsCopy.sha256 &&
          isConflictCopy(other.file.path, file.path),
      );
      copies.set(upload, left ?? (await inTurn(() => downloadCopy(run, keepAsCopy))));
    }),
  );
  const first = new Set([...copies.values()].filter((copy) => copy !== undefined));
  const settled = await commitChanges(run, [...first], []);
  const isSafe = (upload: Upload) =>
    !upload.keepAsCopy || settled.has(copies.get(upload)?.file.path ?? '');
  const others = uploads.filter((upload) => !first.has(upload) && isSafe(upload));
  return new Set([...settled, ...(await commitChanges(run, others, cloudDeletions))]);
}
