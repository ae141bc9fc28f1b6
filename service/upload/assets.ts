import { timestampDate } from '@bufbuild/protobuf/wkt';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { GetMomentAssetDownloadURLResponseSchema } from '#schema/vorlane/moment/v1/asset_requests_pb.ts';
import {
  CompleteMomentAssetUploadResponseSchema,
  InitiateMomentAssetUploadRequestSchema,
  MomentAssetUploadTicketSchema,
} from '#schema/vorlane/moment/v1/asset_upload_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { momentOfAsset } from '../moments/momentOfAsset.ts';
import { asOwner } from '../projects/momentAccess.ts';
import { probeAudio } from './probeAudio.ts';
import { isRecording } from './recording.ts';
import {
  createAsset,
  notStored,
  releaseFile,
  type Upload,
  uploadIdFor,
  uploadsOf,
  withAddress,
} from './storedFile.ts';

const sourceTypes: Record<string, SourceType> = {
  audio: SourceType.AUDIO,
  image: SourceType.IMAGE,
  pdf: SourceType.PDF,
  file: SourceType.FILE,
};

/** Lets users upload files, and read them. */
export const assets: Controller = (context) => {
  const { collections, objects, addresses } = context;
  const uploads = uploadsOf(context);
  // A file is refused if it arrives after its user has cancelled the upload.
  objects.grants.set('upload', (id) => uploads.get(id) !== undefined);

  function initiate(call: ApiRequest) {
    const file = read(InitiateMomentAssetUploadRequestSchema, call);
    if (!sourceTypes[file.sourceType]) {
      throw new HttpError(400, 'MOMENT_ASSET_INVALID', 'The kind of file is not known');
    }
    const uploadId = uploadIdFor(call, file.sha256);
    const key = `${call.uid}/assets/${uploadId}`;
    const form = addresses.uploadForm(call.headers.host!, key, file.mimeType, file.sizeBytes, {
      grant: `upload ${uploadId}`,
    });
    const { filename, sourceType, sha256, durationSec } = file;
    const fields = { filename, sourceType, sha256, durationSec };
    const expiresAt = timestampDate(form.expiresAt).toISOString();
    // A repeated request must keep the `assetId` of a complete upload.
    uploads.put(uploadId, { ...uploads.get(uploadId), uid: call.uid, key, ...fields, expiresAt });
    return reply(MomentAssetUploadTicketSchema, { ...form, uploadId });
  }

  /** Returns an upload whose file has arrived completely, or throws. */
  function getArrived(uid: number, id: string): Upload {
    const upload = uploads.get(id);
    if (upload?.uid !== uid) throw notStored(id, 'aborted');
    if (objects.find(upload.key)?.sha256 === upload.sha256) return upload;
    objects.delete(upload.key);
    throw notStored(id, new Date(upload.expiresAt) > new Date() ? 'object_missing' : 'expired');
  }

  async function complete({ uid, params }: ApiRequest) {
    const id = params.upload!;
    const upload = getArrived(uid, id);
    const { key, filename, durationSec } = upload;
    const sourceType = sourceTypes[upload.sourceType]!;
    const { contentType: mimeType } = objects.find(key)!;
    const isImported = isRecording({ sourceType, mimeType }) && !durationSec;
    const measured = isImported
      ? // Measure a recording that was made by another application, because the client doesn't know its length.
        await probeAudio(objects.pathOf(key)).catch((failure: unknown) => {
          // The user may have cancelled the upload, which deletes the file.
          if (uploads.get(id)) throw failure;
          return {};
        })
      : { durationSec };
    const current = uploads.get(id);
    if (!current) throw notStored(id, 'aborted');
    const asset =
      collections.assets.find(uid, current.assetId ?? '') ??
      createAsset(context, uid, key, { filename, sourceType, ...measured });
    uploads.put(id, { ...upload, assetId: String(asset.id) });
    return reply(CompleteMomentAssetUploadResponseSchema, {
      asset: {
        ...asset,
        $typeName: undefined,
        // Guests of a conference see its pictures at any time, so their addresses must not expire.
        uri: sourceType === SourceType.IMAGE ? addresses.lasting(key) : asset.uri,
        sizeBytes: Number(asset.sizeBytes),
        sourceType: upload.sourceType,
        parseStatus: 'pending',
      },
    });
  }

  function abort({ uid, params }: ApiRequest) {
    const upload = uploads.get(params.upload!);
    if (upload?.uid !== uid) return { body: {} };
    // Keep the file if a moment already uses it.
    if (upload.assetId) releaseFile(context, uid, upload.assetId);
    else {
      objects.delete(upload.key);
      uploads.delete(params.upload!);
    }
    return { body: {} };
  }

  /** Returns the request in the name of the file's owner, if the caller may read its moment through a project. */
  function asOwnerOfAsset(call: ApiRequest) {
    const owner = collections.assets.ownerOf(call.params.id!);
    if (owner === undefined || owner === call.uid) return call;
    const moment = momentOfAsset(context, call.params.id!);
    return moment ? asOwner(context, call, String(moment.id)) : call;
  }

  function address(call: ApiRequest) {
    const ownerCall = asOwnerOfAsset(call);
    const asset = collections.assets.get(ownerCall.uid, call.params.id!);
    return reply(GetMomentAssetDownloadURLResponseSchema, withAddress(context, ownerCall, asset));
  }

  return {
    calls: [
      ['POST', '/moment-assets/uploads:initiate', 'user', initiate],
      ['POST', '/moment-assets/uploads/{upload}:complete', 'user', complete],
      ['POST', '/moment-assets/uploads/{upload}:abort', 'user', abort],
      ['GET', '/moment-assets/{id}/download-url', 'user', address],
    ],
  };
};
