import {
  type MomentAssetMessage,
  MomentAssetParseStatus,
  SourceType,
} from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Collections } from '../collections.ts';

/** Whether a file is something to listen to. Of a video, its sound counts. */
export const isRecording = ({
  sourceType,
  mimeType,
}: Pick<MomentAssetMessage, 'sourceType' | 'mimeType'>) =>
  sourceType === SourceType.AUDIO || /^(audio|video)\//i.test(mimeType);

/** The files among the sources of a moment that are recordings, also those that nobody can play. */
export const recordingsAmong = (
  { assets }: Collections,
  uid: number,
  sources: { assetId: bigint }[],
) => sources.flatMap(({ assetId }) => assets.find(uid, assetId) ?? []).filter(isRecording);

export const isPlayable = ({ parseStatus }: MomentAssetMessage) =>
  parseStatus !== MomentAssetParseStatus.FAILED;
