/*
 * Turns the service's report on a history search into a plain record. Both ids and a known stage
 * are required, and without them the reply is rejected as a whole. The counters are copied as they
 * are, times become ISO texts, and an error detail is mapped to the shared error form.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type VoiceprintHistoryReconciliation as VoiceprintHistoryReconciliationMessage,
  VoiceprintHistoryReconciliationStage,
} from '#schema/vorlane/voiceprint/v1/reconciliation_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapErrorDetail, type ProcessingError } from '#transport/failures/errorDetail.ts';

/** The progress of a job that searches earlier recordings for a voice after its voiceprint has changed. */
export interface VoiceprintHistoryReconciliation {
  reconciliation_id: string;
  feature_id: string;
  sample_count: number;
  /** A decimal number. */
  content_revision?: string;
  /**
   * Always a known word, since `parseVoiceprintHistoryReconciliation` throws if the stage has
   * none.
   */
  stage: WordOf<typeof VoiceprintHistoryReconciliationStage>;
  total_sessions: number;
  scanned_speakers: number;
  accepted_speakers: number;
  summary_updated_moments: number;
  kg_synced_moments: number;
  conflict_count: number;
  failed_count: number;
  created_at?: string;
  updated_at?: string;
  finished_at?: string;
  error?: ProcessingError;
}

/**
 * Also called for the optional `historyReconciliation` of a registration result, where an
 * incomplete report makes reading the entire result fail.
 */
export function parseVoiceprintHistoryReconciliation(
  history: VoiceprintHistoryReconciliationMessage,
): VoiceprintHistoryReconciliation {
  const { reconciliationId, featureId } = history;
  const stage = enumWord(VoiceprintHistoryReconciliationStage, history.stage);
  // An empty id counts as missing, just like a stage without a word. The counters aren't checked,
  // so a report in which all of them are 0 is valid.
  if (!reconciliationId || !featureId || !stage)
    throw invalidReply('incomplete voiceprint history reconciliation');
  return {
    reconciliation_id: reconciliationId,
    feature_id: featureId,
    sample_count: history.sampleCount,
    content_revision: history.contentRevision?.toString(),
    stage,
    total_sessions: history.totalSessions,
    scanned_speakers: history.scannedSpeakers,
    accepted_speakers: history.acceptedSpeakers,
    summary_updated_moments: history.summaryUpdatedMoments,
    kg_synced_moments: history.kgSyncedMoments,
    conflict_count: history.conflictCount,
    failed_count: history.failedCount,
    created_at: timestampToIso(history.createdAt),
    updated_at: timestampToIso(history.updatedAt),
    finished_at: timestampToIso(history.finishedAt),
    error: mapErrorDetail(history.error),
  };
}
