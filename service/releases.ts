import { GetLatestAppReleaseResponseSchema } from '#schema/vorlane/operations/v1/app_release_pb.ts';
import settings from '../package.json' with { type: 'json' };
import type { Asked, Family } from './ground/calls.ts';
import { reply } from './ground/messages.ts';

/** Releases of the native applications. The newest is always the one that this service was built with. */
export const releases: Family = () => {
  const latest = ({ query }: Asked) =>
    reply(GetLatestAppReleaseResponseSchema, {
      platform: query.get('platform') ?? '',
      version: settings.version,
      url: '/download',
    });
  return { calls: [['GET', '/app/releases/latest', 'anyone', latest]] };
};
