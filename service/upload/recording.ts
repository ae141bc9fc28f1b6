import {
  type MomentAssetMessage,
  MomentAssetParseStatus,
  SourceType,
} from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Collections } from '../collections.ts';

/** Whether a file is a recording. Videos are recordings, too, because they have sound. */
export const isRecording = ({
  sourceType,
  mimeType,
}: Pick<MomentAssetMessage, 'sourceType' | 'mimeType'>) =>
  sourceType === SourceType.AUDIO || /^(audio|video)\//i.test(mimeType);

/** Returns the recordings among the sources of a moment, including those that can't be played. */
export const recordingsAmong = (
  { assets }: Collections,
  uid: number,
  sources: { assetId: bigint }[],
) => sources.flatMap(({ assetId }) => assets.find(uid, assetId) ?? []).filter(isRecording);

export const isPlayable = ({ parseStatus }: MomentAssetMessage) =>
  parseStatus !== MomentAssetParseStatus.FAILED;
