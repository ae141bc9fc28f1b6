/*
 * Produces sample memories and insight cards whose dates are relative to the present, so that the
 * demo doesn't age. The memories are placed by calendar month and year, while the quotes behind
 * the insights lie a fixed number of days back. Each call builds new objects with newly computed
 * dates.
 */
import type { RecentInsight, RecentInsightEvidence } from '#features/profile/recentInsight.ts';
import type { TemporalRecall } from '#features/profile/temporalRecall.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';

/** Returns sample memories from last month and from last year. */
export const demoTemporalRecall = (now = new Date()): TemporalRecall => {
  // The month counts from 0 and may become -1 below: in January, the Date constructor turns that
  // into December of the previous year. The days 12 and 8 exist in every month, so no date spills
  // over into the next one.
  const [year, month] = [now.getFullYear(), now.getMonth()];
  return {
    state: 'ready',
    retry_after_seconds: 0,
    warnings: [],
    monthly: [
      {
        recall_id: 'month',
        scope: 'last_month',
        occurred_on: isoDayKey(new Date(year, month - 1, 12)),
        headline: '一个小念头，变成了第一次用户访谈',
        comparison: '这个月，你已经约好了五场访谈。',
      },
    ],
    yearly: [
      {
        recall_id: 'year',
        scope: 'last_year',
        occurred_on: isoDayKey(new Date(year - 1, month, 8)),
        headline: '那天，你开始记录自己的生活',
        comparison: '一年里留下了 42 条记录，说得最多的词也从“忙”变成了“一起”。',
      },
    ],
  };
};

const day = 24 * 60 * 60 * 1000;

/**
 * A day is always 24 hours here, so the local time of day can shift by an hour across a clock
 * change. The clock is read on each call, not when the module loads.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * day).toISOString();

/** Returns a sample quote of the user from some days ago. */
const demoEvidence = (
  id: string,
  quote: string,
  contextLabel: string,
  days: number,
  source: RecentInsightEvidence['source'] = 'chat',
): RecentInsightEvidence => ({
  evidence_id: id,
  attribution: 'self',
  quote,
  context_label: contextLabel,
  source,
  external_id: '',
  occurred_at: daysAgo(days),
});

/**
 * The evidence must contain at least one quote and start with the newest, because its first entry
 * supplies the latest date. An empty list would throw. The id serves for both the insight and its
 * thread.
 */
const insight = (
  id: string,
  label: string,
  headline: string,
  body: string,
  evidence: RecentInsightEvidence[],
): RecentInsight => ({
  insight_id: id,
  thread_id: id,
  label,
  headline,
  body,
  evidence,
  metric_evidence: [],
  evidence_total: evidence.length,
  latest_evidence_at: evidence[0]!.occurred_at,
});

/**
 * This is a function so that the dates are fresh. A component that needs stable references has to
 * keep the result, since two calls never return the same objects. Within each card the quotes run
 * from newest to oldest, for example 2 and then 5 days ago.
 */
export const demoInsightCards = (): RecentInsight[] => [
  insight(
    'listening',
    '沟通',
    '你开始先问，再给答案',
    '最近几次讨论里，你开口的第一句大多是问题，对方说得更多了。',
    [
      demoEvidence('listening-1', '先不急着定，你是怎么看的？', '产品评审会', 2, 'vorlane_moment'),
      demoEvidence('listening-2', '我想先听听用户原话，再决定改不改。', '和助手聊访谈提纲', 5),
    ],
  ),
  insight(
    'morning',
    '习惯',
    '早晨留给最难的事',
    '你连着几天把需要专注的工作放在上午，下午用来见人和收尾。',
    [
      demoEvidence('morning-1', '上午别排会，我要把方案写完。', '安排一周日程', 3),
      demoEvidence('morning-2', '十点前写完的那版，改动最少。', '周复盘', 6, 'vorlane_moment'),
    ],
  ),
  insight(
    'outdoors',
    '生活',
    '走出去的时候，想法会变多',
    '你记下的新点子，一半以上出现在散步或徒步之后。',
    [
      demoEvidence(
        'outdoors-1',
        '刚才爬坡的时候想到，首页可以再安静一点。',
        '周末徒步',
        8,
        'vorlane_moment',
      ),
    ],
  ),
];
