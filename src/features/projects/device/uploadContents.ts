import { limitConcurrency } from '#base/limitConcurrency.ts';
import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import type { SyncAccess } from './syncAccess.ts';
import type { Upload } from './syncPlan.ts';

const contentsPerRequest = 200;

/**
 * Uploads each content once, even if several files have it. Returns the uploads whose content has arrived. Only
 * `commitChanges` then changes the files in the cloud.
 */
export async function uploadContents(
  access: SyncAccess,
  uploads: readonly Upload[],
): Promise<Upload[]> {
  const { bridge, options, projectId } = access;
  const files = new Map<string, Upload['file']>();
  for (const { file } of uploads) if (!files.has(file.sha256)) files.set(file.sha256, file);
  const arrived = new Set<string>();
  const inTurn = limitConcurrency(options.uploadConcurrency ?? 4);
  let done = 0;

  for (const part of splitIntoChunks([...files.values()], contentsPerRequest)) {
    const contents = part.map(({ sha256, sizeBytes }) => ({ sha256, size_bytes: sizeBytes }));
    const { tickets, present_sha256: present } = await access.api.prepareSnapshotUpload(
      projectId,
      contents,
    );
    for (const sha256 of present) arrived.add(sha256);
    access.report('uploading', (done += present.length), files.size);
    await Promise.all(
      tickets.map(async ({ sha256, upload_url: url, form_fields: fields }) => {
        const path = files.get(sha256)?.path;
        if (path === undefined) return;
        const { ok } = await inTurn(() => bridge.upload(projectId, path, sha256, { url, fields }));
        if (ok) arrived.add(sha256);
        access.report('uploading', (done += 1), files.size);
      }),
    );
  }
  for (const { file } of uploads) if (!arrived.has(file.sha256)) access.fail(file.path);
  return uploads.filter(({ file }) => arrived.has(file.sha256));
}
