/*
 * Defines the requests for insights into the user's conversations. Each one names the schema of
 * its reply and a function that maps the reply, so callers get the app's own types. Three of the
 * reading requests translate their parameters through a request schema, while the one for the
 * conversation composition passes its query on unchanged. Feedback is the only request that
 * changes something, and the only one with an idempotency key.
 */
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { GetConversationCompositionResponseSchema } from '#schema/vorlane/profile/v1/conversation_composition_pb.ts';
import {
  GetRecentInsightsRequestSchema,
  GetRecentInsightsResponseSchema,
} from '#schema/vorlane/profile/v1/recent_insight_pb.ts';
import {
  GetTemporalRecallRequestSchema,
  GetTemporalRecallResponseSchema,
} from '#schema/vorlane/profile/v1/temporal_recall_pb.ts';
import {
  GetWeeklyInsightsRequestSchema,
  GetWeeklyInsightsResponseSchema,
  SubmitWeeklyInsightFeedbackRequestSchema,
  SubmitWeeklyInsightFeedbackResponseSchema,
  WeeklyInsightFeedbackAction,
} from '#schema/vorlane/profile/v1/weekly_insight_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';
import { mapConversationComposition } from './conversationComposition.ts';
import { mapRecentInsights } from './recentInsight.ts';
import { mapTemporalRecall } from './temporalRecall.ts';
import { mapWeeklyInsights, mapWeeklyInsightCapabilities } from './weeklyInsight.ts';

/**
 * Returns how much of the user's conversations served each purpose, such as decisions, in a month such as "2026-03".
 */
export const getConversationComposition = (query: { month: string; time_zone: string }) =>
  apiCall('GET', '/profile/conversation-composition', {
    query,
    reply: GetConversationCompositionResponseSchema,
    read: mapConversationComposition,
  });

/** Returns memories of earlier months and years for a day such as "2026-03-05". */
export const getTemporalRecall = ({ day, time_zone }: { day: string; time_zone: string }) =>
  apiCall('GET', '/profile/temporal-recall', {
    query: messageBody(GetTemporalRecallRequestSchema, { day, timeZone: time_zone }),
    reply: GetTemporalRecallResponseSchema,
    read: mapTemporalRecall,
  });

/**
 * Sends no day or period, only the time zone.
 */
export const getRecentInsights = ({ time_zone }: { time_zone: string }) =>
  apiCall('GET', '/profile/recent-insights', {
    query: messageBody(GetRecentInsightsRequestSchema, { timeZone: time_zone }),
    reply: GetRecentInsightsResponseSchema,
    read: mapRecentInsights,
  });

/**
 * Accepts names in snake case, as the rest of the app uses them, and translates them to the field
 * names of the message.
 */
export const getWeeklyInsights = ({
  week_start_day,
  time_zone,
}: {
  /**
   * The first day of the wanted week. Without it, the request names no week and leaves the choice
   * to the service.
   */
  week_start_day?: string;
  time_zone: string;
}) =>
  apiCall('GET', '/profile/weekly-insights', {
    query: messageBody(GetWeeklyInsightsRequestSchema, {
      weekStartDay: week_start_day,
      timeZone: time_zone,
    }),
    reply: GetWeeklyInsightsResponseSchema,
    read: mapWeeklyInsights,
  });

/**
 * What a caller passes for one opinion. The idempotency key isn't part of it, because
 * `withIdempotencyKey` adds it.
 */
interface WeeklyInsightFeedback {
  insight_id: string;
  /**
   * One of the words of the enum. `enumValue` translates it back to the enum's value for the
   * request.
   */
  action: WordOf<typeof WeeklyInsightFeedbackAction>;
  /**
   * The version of the insight to which the opinion refers. It belongs to the insight, not to the
   * settings that the request returns.
   */
  expected_insight_etag: string;
}

/** Sends the user's opinion of an insight. Returns the user's current settings for weekly insights. */
export const submitWeeklyInsightFeedback = withIdempotencyKey(
  ({ key }, { insight_id, action, expected_insight_etag }: WeeklyInsightFeedback) =>
    apiCall('POST', '/profile/weekly-insights:feedback', {
      body: messageBody(SubmitWeeklyInsightFeedbackRequestSchema, {
        insightId: insight_id,
        action: enumValue(WeeklyInsightFeedbackAction, action),
        expectedInsightEtag: expected_insight_etag,
        idempotency: { key },
      }),
      reply: SubmitWeeklyInsightFeedbackResponseSchema,
      // Reads only the capabilities from the reply. The insight itself isn't returned, so a caller
      // that shows it has to update it in another way.
      read: ({ capabilities }) => mapWeeklyInsightCapabilities(capabilities),
    }),
);
