import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type MomentAssetMessage,
  MomentAssetMessageSchema,
} from '#schema/vorlane/moment/v1/asset_pb.ts';
import { HttpError } from '../core/httpError.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { ServiceContext } from '../controller.ts';
import { momentOfAsset } from '../projects/momentAccess.ts';
import type { Store } from '../store.ts';

/** Tells by its metadata whether the client may send the file again or must begin anew. */
export const notStored = (uploadId: string, uploadState: string) =>
  new HttpError(412, 'MOMENT_ASSET_UPLOAD_INCOMPLETE', `The file is not stored: ${uploadState}`, {
    upload_id: uploadId,
    upload_state: uploadState,
  });

/** Files what the object store holds at that key as a file that moments can have. */
export function createAsset(
  { state, collections, objects }: Store,
  uid: number,
  key: string,
  about: MessageInitShape<typeof MomentAssetMessageSchema>,
) {
  const stored = objects.find(key);
  if (!stored) throw notStored(key.replace(/^.*\//, ''), 'object_missing');
  const asset = create(MomentAssetMessageSchema, {
    createdAt: timestampNow(),
    ...about,
    id: BigInt(state.nextId('moment_asset')),
    uri: key,
    mimeType: stored.contentType,
    sizeBytes: BigInt(stored.size),
  });
  return collections.assets.put(uid, asset.id, asset);
}

/** A file on its way into the object store, or one that has arrived there. */
export interface Upload {
  uid: number;
  /** Where the object store keeps the file. */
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

/** Deletes a file with all that is known of it. */
function deleteFile(store: Store, uid: number, { id, uri }: MomentAssetMessage) {
  store.objects.delete(uri);
  store.collections.assets.delete(uid, id);
  // An upload bears the name of its object.
  uploadsOf(store).delete(uri.replace(/^.*\//, ''));
}

/** The same for a file that is wanted no longer, unless a moment holds it. Whether it is gone. */
export function releaseFile(store: Store, uid: number, assetId: bigint | string) {
  const asset = store.collections.assets.find(uid, assetId);
  if (asset && momentOfAsset(store, String(assetId))) return false;
  if (asset) store.state.withCopy(() => deleteFile(store, uid, asset));
  return true;
}

/** A stored file with an address at which it can be read for a while. */
export function withAddress(
  { objects }: ServiceContext,
  { headers, grant }: ApiRequest,
  asset: MomentAssetMessage,
) {
  const { url, expiresAt } = objects.addressOfFile(headers.host!, asset.uri, asset.filename, grant);
  return { asset, downloadUrl: url, expiresAt };
}
