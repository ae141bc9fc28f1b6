import { clamp } from '#base/clamp.ts';
import { t } from '#i18n/texts.ts';
import { RunProgressDetail } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { MomentProcessingStage } from '#schema/vorlane/moment/v1/processing_stage_pb.ts';
import type { MomentProcessProgress } from '#schema/vorlane/moment/v1/stream_pb.ts';
import type { RunProgressDetailName, RunStageName } from './run.ts';

/** The progress of processing a moment, as the user sees it. */
export interface SummaryProgressView {
  /** The current step, in the user's language. */
  stage: string;
  /** From 0 to 100. Only valid if `determinate` is set. */
  percent: number;
  determinate: boolean;
  /** The number of finished parts, or a message from the service. */
  message?: string;
  waiting_for_recording_upload?: boolean;
  regenerating?: boolean;
}

/** Returns the current step of a run in the user's language. */
export const runStepLabel = (stage: RunStageName, detail: RunProgressDetailName): string =>
  detail === 'unspecified' ? t(`stages.run.${stage}`) : t(`stages.detail.${detail}`);

export function progressViewFromProcessProgress(
  progress: MomentProcessProgress,
): SummaryProgressView {
  const { percent, message, completedUnits, totalUnits, regenerating } = progress;
  const stage = enumWord(MomentProcessingStage, progress.stage) ?? 'unspecified';
  const detail = enumWord(RunProgressDetail, progress.detail) ?? 'unspecified';
  if (stage === 'fetching_input' && detail === 'waiting')
    return {
      stage: t('detail.waitingForRecordingUpload'),
      percent: 0,
      determinate: false,
      waiting_for_recording_upload: true,
      regenerating,
    };
  return {
    stage: runStepLabel(stage, detail),
    percent: clamp(percent, 0, 100),
    determinate: stage !== 'unspecified' || percent > 0,
    message: totalUnits > 0 ? `${completedUnits}/${totalUnits}` : message || undefined,
    regenerating,
  };
}
