import { timestampFromMs, timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import {
  GetRecentInsightsResponseSchema,
  RecentInsightAttribution,
  RecentInsightMetricKind,
  RecentInsightMetricUnit,
} from '#schema/vorlane/profile/v1/recent_insight_pb.ts';
import {
  GetWeeklyInsightsResponseSchema,
  SubmitWeeklyInsightFeedbackResponseSchema,
} from '#schema/vorlane/profile/v1/weekly_insight_pb.ts';
import { dayMs, inDays } from '../core/days.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { reply } from '../core/messages.ts';
import {
  countConversations,
  evidenceOf,
  type Line,
  linesSaid,
  playbackOf,
  spokenMs,
  countDays,
} from './spokenLines.ts';
import { textsFor } from './texts/profileTexts.ts';
import type { ProfileTexts } from './texts/texts.ts';
import { wordsSaid } from './topics.ts';

const mostWords = 4;
const mostQuotes = 5;

const quoteOf = (line: Line) => ({
  evidenceId: line.segmentId,
  attribution: line.isUser ? RecentInsightAttribution.SELF : RecentInsightAttribution.OTHER,
  quote: line.text,
  occurredAt: timestampFromMs(line.at),
  contextLabel: line.moment.title,
  origin: evidenceOf(line),
  playback: playbackOf(line),
});

const lengthOf = (lines: readonly Line[]) => Math.round(spokenMs(lines) / 1000);

/** Words that came up in several conversations, with what was said. */
const recurring = async (lines: readonly Line[], { insights }: ProfileTexts) =>
  (await wordsSaid(lines))
    .map((each) => ({ ...each, moments: countConversations(each.where) }))
    .filter(({ moments }) => moments > 1)
    .sort((one, other) => other.moments - one.moments)
    .slice(0, mostWords)
    .map(({ word, where, moments }) => ({
      insightId: `word-${word}`,
      threadId: `word-${word}`,
      label: insights.topic,
      headline: insights.recurring(word, moments),
      evidence: where.slice(0, mostQuotes).map(quoteOf),
      evidenceTotal: where.length,
      latestEvidenceAt: timestampFromMs(where[0]!.at),
    }));

/** How the last seven days compare with the seven before. */
function rhythm(lines: readonly Line[], now: number, { insights }: ProfileTexts) {
  const times = [now - 14 * dayMs, now - 7 * dayMs, now];
  const [previous, current] = [0, 1].map((week) =>
    lines.filter(({ at }) => times[week]! <= at && at < times[week + 1]!),
  ) as [Line[], Line[]];
  if (current.length === 0 || previous.length === 0) return [];
  const [previousStartedAt, currentStartedAt, currentEndedAt] = times.map(timestampFromMs);
  const metric = (
    kind: RecentInsightMetricKind,
    unit: RecentInsightMetricUnit,
    measure: (lines: readonly Line[]) => number,
  ) => ({
    evidenceId: `rhythm-${kind}`,
    kind,
    unit,
    currentValue: BigInt(measure(current)),
    previousValue: BigInt(measure(previous)),
    currentStartedAt,
    currentEndedAt,
    previousStartedAt,
    previousEndedAt: currentStartedAt,
    metricVersion: '1',
  });
  const isMore = lengthOf(current) >= lengthOf(previous);
  return [
    {
      insightId: 'rhythm',
      threadId: 'rhythm',
      label: insights.rhythm,
      headline: isMore ? insights.moreRecorded : insights.lessRecorded,
      metricEvidence: [
        metric(RecentInsightMetricKind.RECORDING_SECONDS, RecentInsightMetricUnit.SECOND, lengthOf),
        metric(RecentInsightMetricKind.ACTIVE_DAYS, RecentInsightMetricUnit.DAY, countDays),
      ],
      latestEvidenceAt: timestampFromMs(current[0]!.at),
    },
  ];
}

/** What stands out in the conversations of the last two weeks. */
export const insights: Controller = ({ collections }) => {
  async function recent({ uid, headers }: ApiRequest) {
    const now = Date.now();
    const texts = textsFor(headers['accept-language']);
    const lines = await linesSaid(collections, uid, now - 14 * dayMs, now);
    const dates = { generatedAt: timestampNow(), expiresAt: inDays(7) };
    const found = [...rhythm(lines, now, texts), ...(await recurring(lines, texts))].sort(
      (one, other) => timestampMs(other.latestEvidenceAt) - timestampMs(one.latestEvidenceAt),
    );
    return reply(GetRecentInsightsResponseSchema, {
      collection: {
        insights: found.map((insight) => ({ ...insight, ...dates })),
        generatedAt: dates.generatedAt,
      },
    });
  }

  // Insights of a week take more than counting words.
  const capabilities = { available: false };

  return {
    calls: [
      ['GET', '/profile/recent-insights', 'user', recent],
      [
        'GET',
        '/profile/weekly-insights',
        'user',
        () => reply(GetWeeklyInsightsResponseSchema, { capabilities, generatedAt: timestampNow() }),
      ],
      [
        'POST',
        '/profile/weekly-insights:feedback',
        'user',
        () => reply(SubmitWeeklyInsightFeedbackResponseSchema, { capabilities }),
      ],
    ],
  };
};
