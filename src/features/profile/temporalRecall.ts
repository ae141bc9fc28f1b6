import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type GetTemporalRecallResponse,
  type TemporalRecallItem as TemporalRecallItemMessage,
  TemporalRecallScope,
  TemporalRecallState,
} from '#schema/vorlane/profile/v1/temporal_recall_pb.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapPlayback, type RecallPlayback } from './playback.ts';

/** A day of the past that today brings to mind. */
export interface TemporalRecallItem {
  recall_id: string;
  scope: WordOf<typeof TemporalRecallScope>;
  /** For example "2025-03-05". */
  occurred_on: string;
  headline: string;
  /** How it is now. */
  comparison?: string;
  playback?: RecallPlayback;
}

/** A look back to a day a year before and to one a month before. */
export interface TemporalRecall {
  yearly: TemporalRecallItem[];
  monthly: TemporalRecallItem[];
  state: WordOf<typeof TemporalRecallState>;
  /** When to ask again while it is refreshing, else 0. */
  retry_after_seconds: number;
  generated_at?: string;
  warnings: MomentWarning[];
}

const mapItem = (item: TemporalRecallItemMessage): TemporalRecallItem => ({
  recall_id: item.recallId,
  scope: requirePart(enumWord(TemporalRecallScope, item.scope), 'temporal recall scope'),
  occurred_on: item.occurredOn,
  headline: item.headline,
  comparison: item.comparison || undefined,
  playback: mapPlayback(item.playback),
});

/** Null when there is nothing to look back on. */
export function mapTemporalRecall({
  recall,
  warnings,
}: GetTemporalRecallResponse): TemporalRecall | null {
  if (!recall) return null;
  const yearly = recall.yearly.slice(0, 1).map(mapItem);
  const monthly = recall.monthly.slice(0, 1).map(mapItem);
  const hasItems = yearly.length + monthly.length > 0;
  const state = enumWord(TemporalRecallState, recall.state) ?? (hasItems ? 'ready' : 'empty');
  const delay = recall.retryDelay?.milliseconds ?? 0;
  return {
    yearly,
    monthly,
    state,
    retry_after_seconds: state === 'refreshing' ? Math.max(1, Math.ceil(delay / 1000)) : 0,
    generated_at: timestampToIso(recall.generatedAt),
    warnings: mapServiceWarnings(warnings),
  };
}
