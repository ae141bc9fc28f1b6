import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { SourceType, type MomentAssetMessage } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { MomentDetailMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { Asked, Ground } from '../ground/calls.ts';

/** A stored file with an address at which it can be read for a while. */
export function withAddress({ objects }: Ground, { headers }: Asked, asset: MomentAssetMessage) {
  const { url, expiresAt } = objects.address(headers.host!, asset.uri);
  return { asset, downloadUrl: url, expiresAt: timestampFromDate(expiresAt) };
}

/** The recording that can be played with a moment. */
export function recordingOf(ground: Ground, asked: Asked, { sources }: MomentDetailMessage) {
  const source = sources.find(({ type }) => type === SourceType.AUDIO);
  const asset = source && ground.shelves.assets.find(asked.uid, source.assetId);
  return asset && withAddress(ground, asked, asset);
}
