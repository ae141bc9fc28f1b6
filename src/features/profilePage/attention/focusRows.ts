import type {
  AttentionTopicPresetKeywords,
  RecentAttentionTopic,
} from '#features/profile/attention.ts';

export type AttentionTrend = 'up' | 'down' | 'flat' | 'new';

export interface AttentionFocusRow {
  id: string;
  name: string;
  /** In per cent; absent while nothing is known of the user. */
  share?: number;
  /** Against the largest share, from 0 to 1. */
  bar: number;
  trend?: AttentionTrend;
}

function trendOf(rankChange?: number): AttentionTrend | undefined {
  if (rankChange === undefined) return undefined;
  if (rankChange === 0) return 'flat';
  return rankChange > 0 ? 'up' : 'down';
}

/** The topics that the user speaks about; while there are none, those that the user has chosen. */
export function attentionFocusRows(
  topics: readonly RecentAttentionTopic[],
  presets: readonly AttentionTopicPresetKeywords[],
  declared: readonly string[] = [],
  trends: Partial<Record<string, AttentionTrend>> = {},
): AttentionFocusRow[] {
  const largest = Math.max(0, ...topics.map(({ share_percent }) => share_percent));
  if (topics.length > 0) {
    return topics.map(({ topic, name, share_percent, rank_change }) => ({
      id: topic,
      name,
      share: share_percent,
      bar: largest && share_percent / largest,
      trend: trends[topic] ?? trendOf(rank_change),
    }));
  }
  return presets
    .filter(({ topic }) => declared.length === 0 || declared.includes(topic))
    .map(({ topic, label }) => ({ id: topic, name: label, bar: 0 }));
}
