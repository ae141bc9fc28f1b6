import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type GetTemporalRecallResponse,
  type TemporalRecallItem as TemporalRecallItemMessage,
  TemporalRecallScope,
  TemporalRecallState,
} from '#schema/vorlane/profile/v1/temporal_recall_pb.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';
import { mapPlayback, type RecallPlayback } from './playback.ts';

/** A memory of a day in an earlier month or year. */
export interface TemporalRecallItem {
  recall_id: string;
  scope: WordOf<typeof TemporalRecallScope>;
  /** A day such as "2025-03-05". */
  occurred_on: string;
  headline: string;
  /** Compares the memory with the user's life today. */
  comparison?: string;
  playback?: RecallPlayback;
}

/** At most one memory from an earlier year, and one from an earlier month. */
export interface TemporalRecall {
  yearly: TemporalRecallItem[];
  monthly: TemporalRecallItem[];
  state: WordOf<typeof TemporalRecallState>;
  /** Delay before the next request while the service is preparing the memories. Otherwise 0. */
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

/** Returns null if there are no memories. */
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
