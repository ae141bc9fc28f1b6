import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromDate, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type MomentAssetMessage,
  MomentAssetMessageSchema,
  MomentAssetParseStatus,
  SourceType,
} from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Ground } from '../ground/calls.ts';
import type { Asked } from '../ground/asked.ts';
import type { Shelves } from '../shelves.ts';
import type { Store } from '../store.ts';

/** Whether a file is something to listen to. Of a video, its sound counts. */
export const isRecording = ({
  sourceType,
  mimeType,
}: Pick<MomentAssetMessage, 'sourceType' | 'mimeType'>) =>
  sourceType === SourceType.AUDIO || /^(audio|video)\//i.test(mimeType);

/** The files among the sources of a moment that are recordings, also those that nobody can play. */
export const recordingsAmong = ({ assets }: Shelves, uid: number, sources: { assetId: bigint }[]) =>
  sources.flatMap(({ assetId }) => assets.find(uid, assetId) ?? []).filter(isRecording);

export const isPlayable = ({ parseStatus }: MomentAssetMessage) =>
  parseStatus !== MomentAssetParseStatus.FAILED;

/** Files what the object store holds at that key as a file that moments can have. */
export function createAsset(
  { state, shelves, objects }: Store,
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
  return shelves.assets.put(uid, asset.id, asset);
}

/** A stored file with an address at which it can be read for a while. */
export function withAddress({ objects }: Ground, { headers }: Asked, asset: MomentAssetMessage) {
  const { url, expiresAt } = objects.addressOfFile(headers.host!, asset.uri, asset.filename);
  return { asset, downloadUrl: url, expiresAt: timestampFromDate(expiresAt) };
}
