import type { RecentAttentionTopic } from '#features/profile/attention.ts';
import type { ConversationComposition } from '#features/profile/conversationComposition.ts';

const mostTopics = 6;
const mostKeywords = 8;

/** What the user's conversations are for, the largest part first. */
export const portraitShares = (composition?: ConversationComposition | null) =>
  composition?.expression_duration_ms
    ? composition.function_shares
        .filter(({ percent }) => percent > 0)
        .toSorted((one, other) => other.percent - one.percent)
    : [];

/** The topics on the user's mind, and the words that were said about them. */
export const portraitWords = (topics: readonly RecentAttentionTopic[]) => ({
  focus: topics
    .filter(({ share_percent }) => share_percent > 0)
    .map(({ name }) => name)
    .slice(0, mostTopics),
  keywords: [
    ...new Set(
      topics.flatMap(({ terms }) =>
        terms.filter(({ mention_count }) => mention_count > 0).map(({ term }) => term),
      ),
    ),
  ].slice(0, mostKeywords),
});
