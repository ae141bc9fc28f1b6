/*
 * Turns the service's messages about a stored file into the asset, its download URL and the time
 * at which the URL expires. Two message types share one parser, because both carry these three
 * values.
 */
import type { MomentRecording as MomentRecordingMessage } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { GetMomentAssetDownloadURLResponse } from '#schema/vorlane/moment/v1/asset_requests_pb.ts';
import { requirePart, timeOnDevice } from '#transport/calls/replyChecks.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';
import { type MomentAsset, parseMomentAsset } from './moment.ts';

/** A stored file with a URL that expires. */
export interface MomentRecording {
  asset: MomentAsset;
  download_url: string;
  expires_at?: string;
}

/**
 * A reply without an asset or URL is rejected by `requirePart`, while the expiry is optional. The
 * response is needed only for its headers, from which `timeOnDevice` works out the expiry.
 */
export const parseMomentRecording = (
  { asset, downloadUrl, expiresAt }: MomentRecordingMessage | GetMomentAssetDownloadURLResponse,
  response: Pick<HttpResponse, 'headers'>,
): MomentRecording => ({
  asset: parseMomentAsset(requirePart(asset, 'asset')),
  download_url: requirePart(downloadUrl, 'download_url'),
  expires_at: timeOnDevice(expiresAt, response),
});
