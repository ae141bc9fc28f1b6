/*
 * Fetches the growth home and gives callers only its level, in mapped form.
 */
import '#unbuilt.ts';
import { GetGrowthHomeResponseSchema } from '#schema/vorlane/growth/v1/home_pb.ts';
import { apiCall } from '#transport/http/apiCall.ts';
import { requirePart } from '#transport/http/replyChecks.ts';
import { mapGrowthLevelProgress } from './levelRecords.ts';

export const growthApi = {
  getGrowthHome: () =>
    apiCall('GET', '/growth/home', {
      shared: true,
      reply: GetGrowthHomeResponseSchema,
      // home may be absent from the reply; requirePart then receives undefined, just as for a
      // missing level.
      read: ({ home }) => ({
        level: mapGrowthLevelProgress(requirePart(home?.level, 'growth home')),
      }),
    }),
};
