/*
 * Asks the service for the latest release of one platform, such as `linux-x64` or
 * `android-webbundle`, and reads the reply by its schema.
 */
import { GetLatestAppReleaseResponseSchema } from '#schema/vorlane/operations/v1/app_release_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { bareClient } from '#transport/calls/clients.ts';

export const getLatestRelease = (platform: string) =>
  apiCall('GET', '/app/releases/latest', {
    query: { platform },
    reply: GetLatestAppReleaseResponseSchema,
    client: bareClient,
  });
