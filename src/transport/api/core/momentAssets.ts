/*
 * Groups the upload of a moment's file with the call that asks where to download one.
 */
import { GetMomentAssetDownloadURLResponseSchema } from '#schema/vorlane/moment/v1/asset_requests_pb.ts';
import { parseMomentRecording } from '#moments/recording.ts';
import { apiCall } from '#transport/http/apiCall.ts';
import { uploadMomentAsset } from '#upload/asset/uploadMomentAsset.ts';

/** The files of moments. */
export const momentAssetsApi = {
  uploadMomentAsset,

  // The reply is decoded first, then parseMomentRecording turns it into the result. The query goes
  // out as given, under the caller's own key names.
  getMomentAssetDownload: (assetId: number, query?: Record<string, unknown>) =>
    apiCall('GET', `/moment-assets/${assetId}/download-url`, {
      query,
      reply: GetMomentAssetDownloadURLResponseSchema,
      read: parseMomentRecording,
    }),
};
