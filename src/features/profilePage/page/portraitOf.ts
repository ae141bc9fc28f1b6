import type { RecentAttentionTopic } from '#features/profile/attention.ts';
import type { ConversationComposition } from '#features/profile/conversationComposition.ts';

const mostTopics = 6;
const mostKeywords = 8;

/** Returns the purposes of the user's conversations, beginning with the largest share. */
export const portraitShares = (composition?: ConversationComposition | null) =>
  composition?.expression_duration_ms
    ? composition.function_shares
        .filter(({ percent }) => percent > 0)
        .toSorted((one, other) => other.percent - one.percent)
    : [];

/** Returns the topics of the user's recent conversations, and the terms that were mentioned. */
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
