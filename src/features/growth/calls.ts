import '#base/unbuilt.ts';
import { GetGrowthHomeResponseSchema } from '#schema/vorlane/growth/v1/home_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { mapGrowthLevelProgress } from './levelRecords.ts';

export const getGrowthHome = () =>
  apiCall('GET', '/growth/home', {
    shared: true,
    reply: GetGrowthHomeResponseSchema,
    read: ({ home }) => ({
      level: mapGrowthLevelProgress(requirePart(home?.level, 'growth home')),
    }),
  });
