import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ConferenceChatKnowledgeSource,
  type ConferenceChatMessage,
  ConferenceChatMessageRole,
  type ConferenceChatSource,
  type ConferenceChatTranscriptSource,
  type GetConferenceChatHistoryResponse,
} from '#schema/vorlane/conference/v1/chat_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';

/** A transcript line that an answer is based on, or that a question quotes. */
export interface ConferenceChatTranscriptSourceRecord {
  kind: 'transcript';
  broadcast_id: number;
  segment_id: string;
  /** Number of the live event with this line, or 0 for a line of the finished transcript. */
  event_sequence: bigint;
  start_ms: number;
  duration_ms: number;
  speaker: string;
  excerpt: string;
}

/** Knowledge about the conference or its speakers that an answer is based on. */
export interface ConferenceChatKnowledgeSourceRecord {
  kind: 'knowledge';
  source: 'conference' | 'speaker_history' | 'unknown';
  external_id: string;
  title: string;
  published_at?: string;
  url?: string;
  /** Id of the conference speaker whom this source is about. */
  speaker_authority_id?: string;
  excerpt: string;
}

export type ConferenceChatSourceRecord =
  | ConferenceChatTranscriptSourceRecord
  | ConferenceChatKnowledgeSourceRecord;

export interface ConferenceChatMessageRecord {
  message_id: string;
  role: WordOf<typeof ConferenceChatMessageRole>;
  content: string;
  sources: ConferenceChatSourceRecord[];
  /** Transcript line that a question quotes. */
  transcript?: ConferenceChatTranscriptSourceRecord;
  created_at?: string;
}

export interface ConferenceChatHistoryRecord {
  conversation_id: string;
  /** Whether the assistant takes more questions in this conversation. */
  accepting_messages: boolean;
  messages: ConferenceChatMessageRecord[];
  next_page_token: string;
  has_more: boolean;
}

export interface ConferenceChatAnswerRecord {
  conversation_id: string;
  text: string;
  sources: ConferenceChatSourceRecord[];
  context_sequence: bigint;
}

const mapTranscriptSource = (
  source: ConferenceChatTranscriptSource,
): ConferenceChatTranscriptSourceRecord => ({
  kind: 'transcript',
  broadcast_id: Number(source.broadcastId),
  segment_id: source.segmentId,
  event_sequence: source.eventSequence,
  start_ms: Number(source.startMs),
  duration_ms: Number(source.durationMs),
  speaker: source.speaker,
  excerpt: source.excerpt,
});

const knowledgeOrigins: Partial<
  Record<EvidenceRefSource, ConferenceChatKnowledgeSourceRecord['source']>
> = {
  [EvidenceRefSource.VORLANE_CONFERENCE]: 'conference',
  [EvidenceRefSource.VORLANE_CONFERENCE_SPEAKER_HISTORY]: 'speaker_history',
};

const mapKnowledgeSource = (
  knowledge: ConferenceChatKnowledgeSource,
): ConferenceChatKnowledgeSourceRecord => ({
  kind: 'knowledge',
  source: knowledgeOrigins[knowledge.source] ?? 'unknown',
  external_id: knowledge.externalId,
  title: knowledge.title,
  published_at: timestampToIso(knowledge.publishedAt),
  url: knowledge.url || undefined,
  speaker_authority_id: knowledge.speakerAuthorityId || undefined,
  excerpt: knowledge.excerpt,
});

/** Converts the sources of an answer. Leaves out kinds of sources that this client doesn't know. */
export const mapChatSources = (sources: ConferenceChatSource[]): ConferenceChatSourceRecord[] =>
  sources.flatMap(({ source }) => {
    if (source.case === 'transcript') return mapTranscriptSource(source.value);
    return source.case === 'knowledge' ? mapKnowledgeSource(source.value) : [];
  });

function mapChatMessage(message: ConferenceChatMessage): ConferenceChatMessageRecord[] {
  const role = enumWord(ConferenceChatMessageRole, message.role);
  if (!role) return [];
  return [
    {
      message_id: message.messageId,
      role,
      content: message.content,
      sources: mapChatSources(message.sources),
      transcript: message.transcript && mapTranscriptSource(message.transcript),
      created_at: timestampToIso(message.createdAt),
    },
  ];
}

export const mapChatHistory = ({
  conversationId,
  acceptingMessages,
  messages,
  pageInfo,
}: GetConferenceChatHistoryResponse): ConferenceChatHistoryRecord => ({
  conversation_id: conversationId,
  accepting_messages: acceptingMessages,
  messages: messages.flatMap(mapChatMessage),
  next_page_token: pageInfo?.nextPageToken ?? '',
  has_more: pageInfo?.hasMore ?? false,
});
