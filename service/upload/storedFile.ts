import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type MomentAssetMessage,
  MomentAssetMessageSchema,
} from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { ServiceContext } from '../controller.ts';
import type { Store } from '../store.ts';

/** Files what the object store holds at that key as a file that moments can have. */
export function createAsset(
  { state, collections, objects }: Store,
  uid: number,
  key: string,
  about: MessageInitShape<typeof MomentAssetMessageSchema>,
) {
  const stored = objects.find(key)!;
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

/** A stored file with an address at which it can be read for a while. */
export function withAddress(
  { objects }: ServiceContext,
  { headers, grant }: ApiRequest,
  asset: MomentAssetMessage,
) {
  const { url, expiresAt } = objects.addressOfFile(headers.host!, asset.uri, asset.filename, grant);
  return { asset, downloadUrl: url, expiresAt };
}
