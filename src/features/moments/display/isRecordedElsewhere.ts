import type { Moment } from '#models/moments/moment.ts';
import type { MomentState } from '../store/state.ts';

/**
 * Whether another window or device is recording the moment.
 * - `isOwn`: this window has recorded the moment.
 * - `isColleagues`: the moment belongs to a colleague, so `recordingRuns` doesn't contain its run.
 */
export function isRecordedElsewhere(
  { recordingRuns, summaryJobs }: Pick<MomentState, 'recordingRuns' | 'summaryJobs'>,
  { id, status }: Pick<Moment, 'id' | 'status'>,
  { isOwn = false, isColleagues = false } = {},
): boolean {
  const progress = summaryJobs[id];
  const isProcessed = progress?.determinate || progress?.waiting_for_recording_upload;
  const isRunning = isColleagues || id in recordingRuns;
  return status === 'pending' && isRunning && !isOwn && !isProcessed;
}
