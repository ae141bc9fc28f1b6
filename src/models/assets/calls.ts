/*
 * Gathers the asset calls that `api.ts` loads on demand: the upload functions from their own
 * modules, and the request for a download URL, whose reply goes through `parseMomentRecording`.
 */
import { parseMomentRecording } from '#models/moments/recording.ts';
import { GetMomentAssetDownloadURLResponseSchema } from '#schema/vorlane/moment/v1/asset_requests_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { abortUpload } from './uploadCalls.ts';
import { uploadMomentAsset } from './uploadMomentAsset.ts';

export { abortUpload, uploadMomentAsset };

export const getMomentAssetDownload = (assetId: number, query?: Record<string, unknown>) =>
  apiCall('GET', `/moment-assets/${assetId}/download-url`, {
    query,
    reply: GetMomentAssetDownloadURLResponseSchema,
    read: parseMomentRecording,
  });
