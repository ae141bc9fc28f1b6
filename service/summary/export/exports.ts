/*
 * Creates exports of a moment and hands out addresses for downloading them. Adding one resolves
 * the owner's call, finds key and file name, writes a file if the format has a writer, and saves a
 * record with its size and hash. A download reads that record and works out the key again instead
 * of storing it, so the key must come out the same both times. Records are filed under the user
 * who asked, written files under the uid of the owner's call.
 */
import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateExportRequestSchema,
  CreateExportResponseSchema,
  type ExportArtifact,
  ExportArtifactSchema,
  ExportDownloadSchema,
} from '#schema/vorlane/summary/v1/export_pb.ts';
import type { Controller } from '../../controller.ts';
import { Collection } from '../../core/collection.ts';
import { HttpError } from '../../core/httpError.ts';
import { read, reply } from '../../core/messages.ts';
import type { ApiRequest } from '../../core/routeTypes.ts';
import { timeZoneOf } from '../../core/timeZones.ts';
import { momentGrant, recordingOf } from '../../moments/playback.ts';
import { asOwner } from '../../projects/momentAccess.ts';

/** Loads the code that writes files. It is needed only when somebody exports something. */
const loadWriters = async () => ({
  ...(await import('./exportedText.ts')),
  ...(await import('./fileKinds.ts')),
});

/** Handles requests for files of moments: the recording itself, or a file with the transcript or summary. */
export const exportFiles: Controller = (context) => {
  const { state, collections, objects, addresses } = context;
  const artifacts = new Collection(state, 'export', ExportArtifactSchema);

  /** Returns the name of the file and its key in the object store. */
  async function locate(
    call: ApiRequest,
    { exportId, momentId, contentType, format }: ExportArtifact,
  ) {
    const detail = collections.moments.get(call.uid, momentId);
    const { filenameOf, fileKinds } = await loadWriters();
    const kind = fileKinds[format];
    if (kind) {
      // The random exportId keeps two exports of one moment apart, as in u1/exports/m1/e1 and
      // u1/exports/m1/e2. The extension goes into the file name but not into the key.
      const key = `${call.uid}/exports/${momentId}/${exportId}`;
      const name = filenameOf(call, detail, contentType);
      return { key, filename: `${name}.${kind.extension}` };
    }
    // A format without an entry in fileKinds leads to the recording. It is not copied: the key is
    // that of the stored asset.
    const recording = await recordingOf(context, call, detail);
    if (recording) return { key: recording.asset.uri, filename: recording.asset.filename };
    throw new HttpError(404, 'EXPORT_CONTENT_NOT_FOUND', 'The moment has no recording');
  }

  async function add(call: ApiRequest) {
    const { momentId, contentType, format } = read(CreateExportRequestSchema, call);
    const ownerCall = asOwner(context, call, String(momentId));
    const exportId = randomUUID();
    const fields = { exportId, momentId, contentType, format };
    const artifact = create(ExportArtifactSchema, {
      ...fields,
      rendererVersion: '1',
      createdAt: timestampNow(),
    });
    // Runs before anything is stored, so a moment without a recording ends in a 404 and leaves no
    // record.
    const { key, filename } = await locate(ownerCall, artifact);
    const { exportedTextOf, withTextSetting, fileKinds } = await loadWriters();
    const kind = fileKinds[format];
    if (kind) {
      // The time zone is that of the user who asked, while the content is read through the owner's
      // call.
      const text = withTextSetting({ timeZone: timeZoneOf(state, call.uid) }, () =>
        exportedTextOf(collections, ownerCall, momentId, contentType),
      );
      const file = await kind.write(text);
      // Throws if the moment was deleted while the file was written. Otherwise the file would remain.
      collections.moments.get(ownerCall.uid, momentId);
      // Keep await out of the steps between the check above and the call of put. Otherwise another
      // request could delete the moment in between, and the file would remain.
      const bytes = typeof file === 'string' ? new TextEncoder().encode(file) : file;
      await objects.put(key, kind.mimeType, bytes, { grant: momentGrant(ownerCall.uid, momentId) });
    }
    // Type, size and hash come from the object store, so a new file and an existing recording are
    // described in the same way.
    const stored = objects.find(key)!;
    const artifactWithFile = artifacts.put(call.uid, exportId, {
      ...artifact,
      filename,
      mimeType: stored.contentType,
      sizeBytes: BigInt(stored.size),
      contentHash: stored.sha256,
    });
    return reply(CreateExportResponseSchema, { artifact: artifactWithFile, idempotency: {} });
  }

  async function download(call: ApiRequest) {
    const artifact = artifacts.get(call.uid, call.params.export!);
    const ownerCall = asOwner(context, call, String(artifact.momentId));
    const { key } = await locate(ownerCall, artifact);
    const { host = '' } = call.headers;
    // The name saved with the record is used, not the one that locate has just worked out.
    const { filename } = artifact;
    const { grant } = ownerCall;
    const { url, expiresAt } = addresses.forReading(host, key, { grant, filename });
    return reply(ExportDownloadSchema, {
      artifact,
      downloadUrl: url,
      expiresAt,
    });
  }

  return {
    calls: [
      ['POST', '/exports', 'user', add],
      ['GET', '/exports/{export}/download', 'user', download],
    ],
  };
};
