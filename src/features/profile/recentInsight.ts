/*
 * Turns the service's reply about recent insights into plain records. `mapRecentInsights` maps
 * each insight, and each insight maps its quotes and its metrics. Optional texts that are empty
 * become undefined, and times become ISO text. Evidence without its required parts throws an
 * error, and nothing here catches it, so one bad item rejects the whole reply and not just its
 * card.
 */
import { type EvidenceSourceName, evidenceSourceName } from '#models/people/evidence.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type GetRecentInsightsResponse,
  type RecentInsight as RecentInsightMessage,
  RecentInsightAttribution,
  type RecentInsightEvidence as RecentInsightEvidenceMessage,
  type RecentInsightMetricEvidence as RecentInsightMetricEvidenceMessage,
  RecentInsightMetricKind,
  RecentInsightMetricUnit,
} from '#schema/vorlane/profile/v1/recent_insight_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';
import {
  type ConversationFunction,
  requireConversationFunction,
} from './conversationComposition.ts';
import { mapPlayback, type RecallPlayback } from './playback.ts';

/** A quote on which an insight is based. */
export interface RecentInsightEvidence {
  evidence_id: string;
  /** Whether the user or somebody else said this. */
  attribution: WordOf<typeof RecentInsightAttribution>;
  quote: string;
  occurred_at?: string;
  context_label?: string;
  source: EvidenceSourceName;
  /** Id of the item within `source`. */
  external_id: string;
  playback?: RecallPlayback;
  chat_session_id?: string;
  chat_message_id?: string;
  /**
   * A number of 0 counts as missing and becomes undefined.
   */
  chat_message_seq?: number;
}

/** A number for a period, compared with the period before. */
export interface RecentInsightMetricEvidence {
  evidence_id: string;
  kind: WordOf<typeof RecentInsightMetricKind>;
  unit: WordOf<typeof RecentInsightMetricUnit>;
  /**
   * Zero is a real value here and stays 0, unlike in the sample lengths below.
   */
  current_value: number;
  previous_value: number;
  current_started_at?: string;
  current_ended_at?: string;
  previous_started_at?: string;
  previous_ended_at?: string;
  /**
   * Required: a metric without a version is rejected.
   */
  metric_version: string;
  /** Set only if `kind` is "conversation_function_percent". */
  conversation_function?: ConversationFunction;
  /**
   * A length of 0 is read as "not given": 90000 stays 90000, but 0 becomes undefined.
   */
  current_sample_ms?: number;
  previous_sample_ms?: number;
}

/** Something that the service has noticed in the user's recent conversations. It is shown until it expires. */
export interface RecentInsight {
  insight_id: string;
  thread_id: string;
  label?: string;
  headline: string;
  body?: string;
  evidence: RecentInsightEvidence[];
  metric_evidence: RecentInsightMetricEvidence[];
  /**
   * Given by the service and not counted from `evidence`, so do not use it as the length of that
   * list.
   */
  evidence_total: number;
  latest_evidence_at?: string;
  expires_at?: string;
  generated_at?: string;
}

/**
 * The time here belongs to the whole collection; each card has its own as well.
 */
export interface RecentInsights {
  cards: RecentInsight[];
  generated_at?: string;
  warnings: MomentWarning[];
}

/**
 * Only the attribution and the origin are checked. Other gaps are passed on as empty or undefined
 * values.
 */
function mapEvidence(evidence: RecentInsightEvidenceMessage): RecentInsightEvidence {
  const attribution = enumWord(RecentInsightAttribution, evidence.attribution);
  // Checks the origin before it is used below for both `source` and `external_id`. Without an
  // attribution, nobody could tell whose words the quote has.
  if (!attribution || !evidence.origin) throw invalidReply('recent insight evidence is incomplete');
  return {
    evidence_id: evidence.evidenceId,
    attribution,
    quote: evidence.quote,
    occurred_at: timestampToIso(evidence.occurredAt),
    context_label: evidence.contextLabel || undefined,
    source: evidenceSourceName(evidence.origin.source),
    external_id: evidence.origin.externalId,
    playback: mapPlayback(evidence.playback),
    chat_session_id: evidence.chatSessionId || undefined,
    chat_message_id: evidence.chatMessageId || undefined,
    chat_message_seq: Number(evidence.chatMessageSeq) || undefined,
  };
}

/**
 * Kind, unit and version have to be present, since the two values mean nothing without them. The
 * values themselves are not checked.
 */
function mapMetric(metric: RecentInsightMetricEvidenceMessage): RecentInsightMetricEvidence {
  // Has to be known before the record is built, because the kind decides whether a conversation
  // function is required.
  const kind = enumWord(RecentInsightMetricKind, metric.kind);
  const unit = enumWord(RecentInsightMetricUnit, metric.unit);
  if (!kind || !unit || !metric.metricVersion)
    throw invalidReply('recent insight metric evidence is incomplete');
  // For the kind "conversation_function_percent" a missing function throws an error. For other
  // kinds the function is dropped, even if the service sent one.
  return {
    evidence_id: metric.evidenceId,
    kind,
    unit,
    current_value: Number(metric.currentValue),
    previous_value: Number(metric.previousValue),
    current_started_at: timestampToIso(metric.currentStartedAt),
    current_ended_at: timestampToIso(metric.currentEndedAt),
    previous_started_at: timestampToIso(metric.previousStartedAt),
    previous_ended_at: timestampToIso(metric.previousEndedAt),
    metric_version: metric.metricVersion,
    conversation_function:
      kind === 'conversation_function_percent'
        ? requireConversationFunction(metric.conversationFunction)
        : undefined,
    current_sample_ms: Number(metric.currentSampleMs) || undefined,
    previous_sample_ms: Number(metric.previousSampleMs) || undefined,
  };
}

/**
 * Keeps the order in which the service sent the quotes and the metrics.
 */
const mapInsight = (insight: RecentInsightMessage): RecentInsight => ({
  insight_id: insight.insightId,
  thread_id: insight.threadId,
  label: insight.label || undefined,
  headline: insight.headline,
  body: insight.body || undefined,
  evidence: insight.evidence.map(mapEvidence),
  metric_evidence: insight.metricEvidence.map(mapMetric),
  evidence_total: insight.evidenceTotal,
  latest_evidence_at: timestampToIso(insight.latestEvidenceAt),
  expires_at: timestampToIso(insight.expiresAt),
  generated_at: timestampToIso(insight.generatedAt),
});

/**
 * A reply without a collection is valid: it gives no cards and no time, but its warnings are still
 * passed on.
 */
export const mapRecentInsights = ({
  collection,
  warnings,
}: GetRecentInsightsResponse): RecentInsights => ({
  cards: (collection?.insights ?? []).map(mapInsight),
  generated_at: timestampToIso(collection?.generatedAt),
  warnings: mapServiceWarnings(warnings),
});
