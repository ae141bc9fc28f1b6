/*
 * Builds short insights from the last two weeks. `recent` collects two views of that time: the
 * active days, from which `rhythm` compares recording time week by week, and the spoken lines,
 * from which `recurring` finds words that came up in more than one conversation. Both give lists
 * that are joined, sorted by their latest evidence and stamped with shared dates. The texts follow
 * the language that the request asks for. The weekly calls only answer that weekly insights are
 * unavailable.
 */
import { timestampFromMs, timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import {
  GetRecentInsightsRequestSchema,
  GetRecentInsightsResponseSchema,
  RecentInsightAttribution,
  RecentInsightMetricKind,
  RecentInsightMetricUnit,
} from '#schema/vorlane/profile/v1/recent_insight_pb.ts';
import {
  GetWeeklyInsightsResponseSchema,
  SubmitWeeklyInsightFeedbackResponseSchema,
} from '#schema/vorlane/profile/v1/weekly_insight_pb.ts';
import type { Controller } from '../controller.ts';
import { dayMs, inDays } from '../core/days.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { activeDays, secondsRecorded } from './activity.ts';
import { dayFormatter } from './dayFormatter.ts';
import { countConversations, evidenceOf, type Line, linesSaid, playbackOf } from './spokenLines.ts';
import { textsFor } from './texts/profileTexts.ts';
import type { ProfileTexts } from './texts/texts.ts';
import { wordsSaid } from './topics.ts';

/**
 * `recurring` ranks words by the number of conversations they occur in, not by how often they were
 * said, and keeps this many from the top.
 */
const mostWords = 4;
/**
 * Limits the quotes for one word: of twelve lines with it, the first five are quoted.
 */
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

/** Returns insights about words that were used in several conversations, with quotes. */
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
      evidenceTotal: Math.min(where.length, mostQuotes),
      latestEvidenceAt: timestampFromMs(where[0]!.at),
    }));

/**
 * Follows the result of `activeDays`, so a change of its fields shows up here as a type error.
 */
type Days = Awaited<ReturnType<typeof activeDays>>;

/**
 * Returns an insight that compares this week's recording time with that of the week before. Returns an empty list if
 * there is no difference to report.
 */
function rhythm(days: Days, weekStart: string, latest: number, { insights }: ProfileTexts) {
  // Comparing the strings works because days are written as year, month and day with leading
  // zeros, so alphabetical order is also the order in time.
  const previous = days.filter(({ day }) => day < weekStart);
  const current = days.filter(({ day }) => day >= weekStart);
  const now = Date.now();
  const minutes = (some: Days) => Math.round(secondsRecorded(some) / 60);
  // Compares whole minutes, so tiny differences vanish: 3610 and 3590 seconds both round to 60
  // minutes and give a change of 0.
  const change = minutes(current) - minutes(previous);
  // Without recordings in both weeks there is nothing to compare. Past this line `change` is above
  // or below 0, so the choice of headline has no third case.
  if (current.length === 0 || previous.length === 0 || change === 0) return [];
  // The three times bound two periods of seven days each. The middle one serves as both the end of
  // the previous period and the start of the current one.
  const [previousStartedAt, currentStartedAt, currentEndedAt] = [14, 7, 0].map((ago) =>
    timestampFromMs(now - ago * dayMs),
  );
  // Applies the same `measure` to both weeks, so the two values can be compared. The measure must
  // give a whole number, because `BigInt` throws on a fraction.
  const metric = (
    kind: RecentInsightMetricKind,
    unit: RecentInsightMetricUnit,
    measure: (days: Days) => number,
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
  return [
    {
      insightId: 'rhythm',
      threadId: 'rhythm',
      label: insights.rhythm,
      headline: change > 0 ? insights.moreRecorded : insights.lessRecorded,
      metricEvidence: [
        metric(
          RecentInsightMetricKind.RECORDING_SECONDS,
          RecentInsightMetricUnit.SECOND,
          secondsRecorded,
        ),
        metric(
          RecentInsightMetricKind.ACTIVE_DAYS,
          RecentInsightMetricUnit.DAY,
          ({ length }) => length,
        ),
      ],
      latestEvidenceAt: timestampFromMs(latest),
    },
  ];
}

/** Handles requests for insights from the conversations of the last two weeks. */
export const insights: Controller = ({ collections }) => {
  async function recent(call: ApiRequest) {
    const { uid, headers } = call;
    const now = Date.now();
    const texts = textsFor(headers['accept-language']);
    const { timeZone } = read(GetRecentInsightsRequestSchema, call);
    const dayOf = dayFormatter(timeZone);
    const dayAgo = (days: number) => dayOf(now - days * dayMs);
    // Covers fourteen calendar days, today included. If today is 2026-03-15, the range starts on
    // 2026-03-02, and `dayAgo(6)` below splits it at 2026-03-09 into two weeks of seven days.
    const twoWeeks = { timeZone, startDay: dayAgo(13), endDay: dayAgo(0) };
    const days = await activeDays(collections, uid, twoWeeks);
    // Lines are fetched by exact time, 14 times 24 hours back from now, while the days above are
    // whole calendar days.
    const lines = await linesSaid(collections, uid, now - 14 * dayMs, now);
    const dates = { generatedAt: timestampNow(), expiresAt: inDays(7) };
    // The time of the first line dates the rhythm insight, or the current time if nothing was
    // said. Sorting puts the latest evidence first and is stable, so on a tie the rhythm insight
    // stays ahead of the words.
    const found = [
      ...rhythm(days, dayAgo(6), lines[0]?.at ?? now, texts),
      ...(await recurring(lines, texts)),
    ].sort((one, other) => timestampMs(other.latestEvidenceAt) - timestampMs(one.latestEvidenceAt));
    return reply(GetRecentInsightsResponseSchema, {
      collection: {
        insights: found.map((insight) => ({ ...insight, ...dates })),
        generatedAt: dates.generatedAt,
      },
    });
  }

  // Weekly insights are not available, because they need more than counted words.
  const capabilities = { available: false };

  // Neither weekly call reads its request, so feedback sent to the second one is not stored.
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
