import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import {
  RunProgressDetail,
  RunStage,
  RunStatus,
} from '#schema/agent/summary/v1/run_progress_pb.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ActiveRecordingState,
  mapActiveRecordingState,
} from '#schema/readers/recordingState.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapErrorDetail, type ProcessingError } from '#transport/failures/errorDetail.ts';

export type RunStageName = WordOf<typeof RunStage> | 'unspecified';
export type RunProgressDetailName = WordOf<typeof RunProgressDetail> | 'unspecified';
export type SummaryRunStatus = WordOf<typeof RunStatus>;

/** The progress of a run. Unknown amounts are 0. */
export interface SummaryRunProgress {
  stage: RunStageName;
  detail: RunProgressDetailName;
  /** From 0 to 100. Undefined if the service doesn't know. */
  percent?: number;
  processed_duration_ms: number;
  total_duration_ms: number;
  processed_bytes: number;
  total_bytes: number;
  completed_units: number;
  total_units: number;
}

/** A run of the service, which reads a moment and writes its summary. */
export interface SummaryRun {
  run_id: string;
  /** The transcription session of a live recording. */
  session_id?: string;
  status: SummaryRunStatus;
  title?: string;
  started_at?: string;
  document_revision: number;
  /** A decimal number. */
  speaker_map_revision: string;
  output_languages: string[];
  progress: SummaryRunProgress;
  error?: ProcessingError;
  /** The state of the recording that the run transcribes. Undefined if the service doesn't manage the recording. */
  recording?: ActiveRecordingState;
}

const mapRunProgress = (progress: Run['progress']): SummaryRunProgress => ({
  stage: enumWord(RunStage, progress?.stage) ?? 'unspecified',
  detail: enumWord(RunProgressDetail, progress?.detail) ?? 'unspecified',
  percent: progress?.percent,
  processed_duration_ms: Number(progress?.processedDurationMs ?? 0),
  total_duration_ms: Number(progress?.totalDurationMs ?? 0),
  processed_bytes: Number(progress?.processedBytes ?? 0),
  total_bytes: Number(progress?.totalBytes ?? 0),
  completed_units: progress?.completedUnits ?? 0,
  total_units: progress?.totalUnits ?? 0,
});

export const mapSummaryRun = (run: Run): SummaryRun => ({
  run_id: run.runId,
  session_id: run.sessionId || undefined,
  status: enumWord(RunStatus, run.status) ?? 'queued',
  title: run.title || undefined,
  started_at: timestampToIso(run.startedAt),
  document_revision: Number(run.documentRevision),
  speaker_map_revision: String(run.speakerMapRevision),
  output_languages: run.outputLanguages,
  progress: mapRunProgress(run.progress),
  error: mapErrorDetail(run.error),
  recording: run.recordingState && mapActiveRecordingState(run.recordingState),
});
