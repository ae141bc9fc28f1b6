import { atMost } from '#base/atMost.ts';
import { commitChanges } from './commitChanges.ts';
import type { SyncPlan, Upload } from './compareSnapshot.ts';
import { isConflictCopy } from './conflictCopy.ts';
import { fetchCopy } from './fetchFile.ts';
import { planRoom } from './planRoom.ts';
import { looseName } from './sameName.ts';
import { sendContents } from './sendContents.ts';
import type { SyncRun } from './syncRun.ts';

type Changes = Pick<SyncPlan, 'uploads' | 'cloudDeletions'>;

const copiesAtOnce = 4;

/** Brings into the cloud what has changed in the folder. */
export async function sendChanges(run: SyncRun, plan: SyncPlan): Promise<void> {
  const arrived = await upload(run, plan.uploads);
  if (arrived.length + plan.cloudDeletions.length === 0) return;
  const { uploads, cloudDeletions } = await lookAgain(run, { ...plan, uploads: arrived });
  const { makesRoom } = planRoom(
    uploads.map(({ file }) => file.path),
    [],
  );
  const there = await change(run, {
    uploads,
    cloudDeletions: cloudDeletions.filter(({ path }) => makesRoom(path)),
  });
  // What is gone from the folder may be a new file there, with other words: until that is in the cloud, it stays.
  if (!plan.uploads.every(({ file, base }) => base || there.has(file.path))) return;
  const others = cloudDeletions.filter(({ path }) => !makesRoom(path));
  await commitChanges(run, [], others);
}

/** Gives the uploads whose content has arrived. */
async function upload(run: SyncRun, uploads: Upload[]): Promise<Upload[]> {
  const { bridge, projectId, options } = run;
  const missing = await sendContents(
    uploads.map(({ file }) => file),
    {
      prepare: (contents) => run.api.prepareSnapshotUpload(projectId, contents),
      send: ({ path, sha256 }, { upload_url: url, form_fields: fields }) =>
        bridge.upload(projectId, path, sha256, { url, fields }),
      atOnce: options.uploadConcurrency ?? 4,
      onProgress: (done, total) => run.report('uploading', done, total),
    },
  );
  for (const { file } of uploads) if (missing.has(file.sha256)) run.fail(file.path);
  return uploads.filter(({ file }) => !missing.has(file.sha256));
}

/** Leaves for the next sync what somebody has changed in the folder since the first look. */
async function lookAgain(run: SyncRun, { uploads, cloudDeletions }: Changes): Promise<Changes> {
  const { found } = run;
  const { files } = await run.scan();
  const now = new Map(files.map(({ path, sha256 }) => [path, sha256]));
  const changed = new Set(
    [...new Set([...found.keys(), ...now.keys()])]
      .filter((path) => found.get(path) !== now.get(path))
      .map(looseName),
  );
  return {
    uploads: uploads.filter(({ file }) => !changed.has(looseName(file.path))),
    cloudDeletions: cloudDeletions.filter(({ path }) => !changed.has(looseName(path))),
  };
}

/**
 * Changes the cloud. What others wrote stays beside the files that take its place, here and there, and is sent first:
 * nobody looks for it again once those are there. Gives the paths at which the cloud now holds what it was asked to.
 */
async function change(run: SyncRun, { uploads, cloudDeletions }: Changes): Promise<Set<string>> {
  const inTurn = atMost(copiesAtOnce);
  const copies = new Map<Upload, Upload | undefined>();
  await Promise.all(
    uploads.map(async (upload) => {
      const { file, rival } = upload;
      if (!rival) return;
      // A sync that was broken off has left its copies.
      const left = uploads.find(
        (other) =>
          !other.base &&
          other.file.sha256 === rival.sha256 &&
          isConflictCopy(other.file.path, file.path),
      );
      copies.set(upload, left ?? (await inTurn(() => fetchCopy(run, rival))));
    }),
  );
  const first = new Set([...copies.values()].filter((copy) => copy !== undefined));
  const settled = await commitChanges(run, [...first], []);
  const isSafe = (upload: Upload) =>
    !upload.rival || settled.has(copies.get(upload)?.file.path ?? '');
  const others = uploads.filter((upload) => !first.has(upload) && isSafe(upload));
  return new Set([...settled, ...(await commitChanges(run, others, cloudDeletions))]);
}
