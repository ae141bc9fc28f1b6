import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { type ExecutiveBrief, mapExecutiveBrief } from '#records/summary/executiveBrief.ts';

/** The picture of a summary that somebody has shared; nothing without one that can be shown. */
export const getSharedBrief = (token: string) =>
  apiCall('GET', path`/shares/${token}`, {
    reply: GetShareResponseSchema,
    read({ executiveBrief }): ExecutiveBrief | undefined {
      try {
        return executiveBrief && mapExecutiveBrief(executiveBrief);
      } catch {
        return undefined;
      }
    },
  });
