import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { ListProfileChatToolProposalsResponseSchema } from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import {
  ChatStarterBatchSchema,
  ChatStartersRequestSchema,
} from '#schema/vorlane/profile/v1/chat_starter_pb.ts';
import { GetProfileChatUsageResponseSchema } from '#schema/vorlane/profile/v1/chat_usage_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { mapToolProposal } from './records.ts';
import { mapChatStarterBatch } from './starters.ts';

/** Returns a batch of suggested questions. With the id of the current batch, the service returns a different one. */
export const getChatStarters = (expectedBatchId = '') =>
  apiCall('POST', '/profile/chat/starters', {
    body: messageBody(ChatStartersRequestSchema, {
      timeZone: deviceTimeZone(),
      expectedBatchId,
    }),
    reply: ChatStarterBatchSchema,
    read: mapChatStarterBatch,
  });

/** Returns how many tokens and calls the assistant has used so far. */
export const getProfileChatUsage = () =>
  apiCall('GET', '/profile/chat/usage', {
    reply: GetProfileChatUsageResponseSchema,
    read({ total }) {
      const totals = requirePart(total, 'profile chat usage total');
      return {
        input_tokens: totals.inputTokens,
        output_tokens: totals.outputTokens,
        total_tokens: totals.totalTokens,
        calls: totals.calls,
        /** The number of calls whose tokens are missing from the totals. */
        missing_usage_calls: totals.missingUsageCalls,
      };
    },
  });

export const listProfileChatToolProposals = (sessionId: string) =>
  apiCall('GET', path`/profile/chat/sessions/${sessionId}/proposals`, {
    reply: ListProfileChatToolProposalsResponseSchema,
    read: ({ proposals }) => proposals.map(mapToolProposal),
  });
