import type {
  AttentionTopicPresetKeywords,
  RecentAttentionTopic,
} from '#features/profile/attention.ts';

/** The terms that are shown for a topic. */
interface TopicTerms {
  terms: RecentAttentionTopic['terms'];
  /** Whether the terms are examples, because the user's conversations contain none. */
  areExamples: boolean;
}

export type AttentionTrend = 'up' | 'down' | 'flat' | 'new';

export interface AttentionFocusRow {
  id: string;
  name: string;
  /** In percent. Undefined if the user has no recent topics. */
  share?: number;
  /** The share relative to the largest one, from 0 to 1. */
  bar: number;
  trend?: AttentionTrend;
}

function trendOf(rankChange?: number): AttentionTrend | undefined {
  if (rankChange === undefined) return undefined;
  if (rankChange === 0) return 'flat';
  return rankChange > 0 ? 'up' : 'down';
}

/**
 * Returns the topics of the user's recent conversations. If there are none, returns the topics that the user has
 * declared.
 */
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

/** Returns the terms of a topic from the user's conversations, or else examples. */
export function termsOf(
  topicId: string | undefined,
  topics: readonly RecentAttentionTopic[],
  presets: readonly AttentionTopicPresetKeywords[],
): TopicTerms {
  const terms = topics.find(({ topic }) => topic === topicId)?.terms ?? [];
  const preset = presets.find(({ topic }) => topic === topicId);
  if (terms.length > 0 || !preset) return { terms, areExamples: false };
  return {
    terms: preset.keywords.map((term) => ({ term, weight: 1, mention_count: 0 })),
    areExamples: true,
  };
}
