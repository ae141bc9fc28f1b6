/*
 * Converts the service's weekly insight reply into plain objects with snake_case fields. The reply
 * is mapped from the outside in: capabilities first, then the cards, and within a card its
 * evidence. Nothing here catches an error, so one that is thrown for a single card ends the
 * mapping of the whole reply. Optional texts that arrive empty become undefined, so the UI needs
 * only one test for a missing text.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type GetWeeklyInsightsResponse,
  type WeeklyInsightCapabilities as WeeklyInsightCapabilitiesMessage,
  type WeeklyInsightCard as WeeklyInsightCardMessage,
  type WeeklyInsightEvidence as WeeklyInsightEvidenceMessage,
  WeeklyInsightEvidenceSource,
  WeeklyInsightType,
} from '#schema/vorlane/profile/v1/weekly_insight_pb.ts';
import { invalidReply, requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';
import { mapPlayback, type RecallPlayback } from './playback.ts';

export interface WeeklyInsightCapabilities {
  available: boolean;
  opted_out: boolean;
  /**
   * Undefined if the service sends an empty text.
   */
  week_start_day?: string;
}

export interface WeeklyInsightEvidence {
  source: WordOf<typeof WeeklyInsightEvidenceSource>;
  quote: string;
  occurred_at?: string;
  context_label?: string;
  playback?: RecallPlayback;
}

/** Something that the service has noticed in the user's conversations of one week. */
export interface WeeklyInsightCard {
  insight_id: string;
  type: WordOf<typeof WeeklyInsightType>;
  category_label?: string;
  headline: string;
  body?: string;
  /**
   * Mapped apart from `evidence`. Nothing here checks whether the same quote is also in that list.
   */
  primary_evidence?: WeeklyInsightEvidence;
  evidence: WeeklyInsightEvidence[];
  /**
   * Copied from the service and not counted from `evidence`, so the two numbers can differ.
   */
  evidence_total: number;
  week_start_day: string;
  generated_at?: string;
  /** The version of the insight. Feedback on the insight must contain it. */
  insight_etag: string;
}

export interface WeeklyInsights {
  capabilities: WeeklyInsightCapabilities;
  cards: WeeklyInsightCard[];
  generated_at?: string;
  warnings: MomentWarning[];
}

export function mapWeeklyInsightCapabilities(
  capabilities?: WeeklyInsightCapabilitiesMessage,
): WeeklyInsightCapabilities {
  // A reply without capabilities is refused. A default would claim something about `available` and
  // `opted_out` that the service didn't say.
  if (!capabilities) throw invalidReply('weekly insight capabilities are required');
  return {
    available: capabilities.available,
    opted_out: capabilities.optedOut,
    week_start_day: capabilities.weekStartDay || undefined,
  };
}

/**
 * `enumWord` may find no word for a source, so `requirePart` has to stand between it and the
 * field, which must have one.
 */
const mapEvidence = (evidence: WeeklyInsightEvidenceMessage): WeeklyInsightEvidence => ({
  source: requirePart(
    enumWord(WeeklyInsightEvidenceSource, evidence.source),
    'weekly insight evidence source',
  ),
  quote: evidence.quote,
  occurred_at: timestampToIso(evidence.occurredAt),
  context_label: evidence.contextLabel || undefined,
  playback: mapPlayback(evidence.playback),
});

/**
 * The primary evidence is taken out because it is optional and needs its own mapping. The etag
 * comes from the card around the insight, not from the insight itself.
 */
function mapCard({ insight, insightEtag }: WeeklyInsightCardMessage): WeeklyInsightCard {
  const { primaryEvidence, ...about } = requirePart(insight, 'weekly insight');
  return {
    insight_id: about.insightId,
    type: requirePart(enumWord(WeeklyInsightType, about.type), 'weekly insight type'),
    category_label: about.categoryLabel || undefined,
    headline: about.headline,
    body: about.body || undefined,
    primary_evidence: primaryEvidence && mapEvidence(primaryEvidence),
    evidence: about.evidence.map(mapEvidence),
    evidence_total: about.evidenceTotal,
    week_start_day: about.weekStartDay,
    generated_at: timestampToIso(about.generatedAt),
    insight_etag: insightEtag,
  };
}

export const mapWeeklyInsights = (reply: GetWeeklyInsightsResponse): WeeklyInsights => ({
  capabilities: mapWeeklyInsightCapabilities(reply.capabilities),
  cards: reply.cards.map(mapCard),
  generated_at: timestampToIso(reply.generatedAt),
  warnings: mapServiceWarnings(reply.warnings),
});
