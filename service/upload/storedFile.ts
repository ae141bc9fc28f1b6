import { createHash, randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type MomentAssetMessage,
  MomentAssetMessageSchema,
} from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { idempotencyKey } from '../core/recentReplies.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { momentOfAsset } from '../moments/momentOfAsset.ts';
import type { Store } from '../store.ts';

/**
 * Returns the error for a file that has not been stored. From `upload_state`, the client knows whether to send the file
 * again or to begin a new upload.
 */
export const notStored = (uploadId: string, uploadState: string) =>
  new HttpError(412, 'MOMENT_ASSET_UPLOAD_INCOMPLETE', `The file is not stored: ${uploadState}`, {
    upload_id: uploadId,
    upload_state: uploadState,
  });

/**
 * Returns the id for a new upload. A repeated request gets the same id even after a restart of the service, so that the
 * client can continue its upload. `sha256` is the digest of the file, if the request contains it.
 */
export function uploadIdFor(call: ApiRequest, sha256 = '') {
  const key = idempotencyKey(call) ?? randomUUID();
  const request = JSON.stringify([call.uid, call.path, key, sha256]);
  return createHash('sha256').update(request).digest('hex');
}

/** Creates an asset for an object in the object store, so that moments can use it. */
export function createAsset(
  { state, collections, objects }: Store,
  uid: number,
  key: string,
  fields: MessageInitShape<typeof MomentAssetMessageSchema>,
) {
  const stored = objects.find(key);
  if (!stored) throw notStored(key.replace(/^.*\//, ''), 'object_missing');
  const asset = create(MomentAssetMessageSchema, {
    createdAt: timestampNow(),
    ...fields,
    id: BigInt(state.nextId('moment_asset')),
    uri: key,
    mimeType: stored.contentType,
    sizeBytes: BigInt(stored.size),
  });
  return collections.assets.put(uid, asset.id, asset);
}

/** The upload of a file, which may be complete already. */
export interface Upload {
  uid: number;
  /** The key of the file in the object store. */
  key: string;
  filename: string;
  sourceType: string;
  sha256: string;
  durationSec: number;
  expiresAt: string;
  /** Set once the upload is complete. */
  assetId?: string;
}

export const uploadsOf = ({ state }: Pick<Store, 'state'>) =>
  state.table<Upload>('moment_asset_upload');

/** Deletes a file with its asset and its upload. */
function deleteFile(store: Store, uid: number, { id, uri }: MomentAssetMessage) {
  store.objects.delete(uri);
  store.collections.assets.delete(uid, id);
  // The last part of an object's key is the id of its upload.
  const uploadId = uri.replace(/^.*\//, '');
  uploadsOf(store).delete(uploadId);
  store.collections.recordingUploads.delete(uid, uploadId);
}

/** Deletes a file, unless a moment uses it. Returns whether the file is gone. */
export function releaseFile(store: Store, uid: number, assetId: bigint | string) {
  const asset = store.collections.assets.find(uid, assetId);
  if (asset && momentOfAsset(store, String(assetId))) return false;
  if (asset) store.state.transact(() => deleteFile(store, uid, asset));
  return true;
}

/** Returns an asset with an address at which its file can be read for an hour. */
export function withAddress(
  { addresses }: ServiceContext,
  { headers, grant }: ApiRequest,
  asset: MomentAssetMessage,
) {
  const { uri, filename } = asset;
  const { url, expiresAt } = addresses.forReading(headers.host!, uri, { grant, filename });
  return { asset, downloadUrl: url, expiresAt };
}
