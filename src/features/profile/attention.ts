/*
 * Converts the service's messages about conversation topics into the types that the app uses. The
 * two mappers treat incomplete data differently. For recent attention, a single bad topic or term
 * throws and so rejects the whole reply, while an incomplete preset is dropped and the others are
 * kept.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type AttentionTopicPresetKeywords as AttentionTopicPresetKeywordsMessage,
  ProfileAttentionTopic,
  type RecentAttention as RecentAttentionMessage,
  type RecentAttentionTopic as RecentAttentionTopicMessage,
} from '#schema/vorlane/profile/v1/attention_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

/**
 * The topic as a word instead of the number in the message.
 */
export type AttentionTopic = WordOf<typeof ProfileAttentionTopic>;

/** A topic of the user's recent conversations. */
export interface RecentAttentionTopic {
  topic: AttentionTopic;
  name: string;
  share_percent: number;
  rank: number;
  /** Change against the previous period. Undefined for a new topic. */
  rank_change?: number;
  mention_count: number;
  /**
   * Each term has a text that isn't empty, because `mapTopic` throws otherwise. The list itself
   * may be empty.
   */
  terms: { term: string; weight: number; mention_count: number }[];
}

/** The topics of the user's recent conversations. */
export interface RecentAttention {
  topics: RecentAttentionTopic[];
  source_record_count: number;
  active_day_count: number;
  window_started_at?: string;
  window_ended_at?: string;
}

/** Example keywords for a topic, shown until the user's conversations provide their own. */
export interface AttentionTopicPresetKeywords {
  topic: AttentionTopic;
  label: string;
  keywords: string[];
}

/**
 * Checks a topic before copying its fields. The numbers are taken over as they are.
 */
function mapTopic(message: RecentAttentionTopicMessage): RecentAttentionTopic {
  const topic = enumWord(ProfileAttentionTopic, message.topic);
  // A name of nothing but spaces counts as missing. The trimmed text is used only for this check,
  // and the name is returned with any spaces around it.
  if (!topic || !message.name.trim())
    throw invalidReply('recent_attention topic missing topic/name');
  // Looks only at the text of the term, so a weight of 0 is accepted.
  if (message.terms.some(({ term }) => !term))
    throw invalidReply('recent_attention term missing term/weight');
  return {
    topic,
    name: message.name,
    share_percent: message.sharePercent,
    rank: message.rank,
    rank_change: message.rankChange,
    mention_count: message.mentionCount,
    terms: message.terms.map(({ term, weight, mentionCount }) => ({
      term,
      weight,
      mention_count: mentionCount,
    })),
  };
}

export const mapRecentAttention = (attention: RecentAttentionMessage): RecentAttention => ({
  topics: attention.topics.map(mapTopic),
  source_record_count: attention.sourceRecordCount,
  active_day_count: attention.activeDayCount,
  window_started_at: timestampToIso(attention.windowStartedAt),
  window_ended_at: timestampToIso(attention.windowEndedAt),
});

/** Leaves out unknown topics, and topics without a label or keywords. */
export const mapPresetKeywords = (
  presets: readonly AttentionTopicPresetKeywordsMessage[],
): AttentionTopicPresetKeywords[] =>
  presets.flatMap(({ topic, label, keywords }) => {
    // A preset that fails a check becomes an empty array, which `flatMap` removes. For example, a
    // known topic with a label but with `keywords` of `[]` doesn't appear in the result.
    const word = enumWord(ProfileAttentionTopic, topic);
    return word && label && keywords.length > 0 ? { topic: word, label, keywords } : [];
  });
