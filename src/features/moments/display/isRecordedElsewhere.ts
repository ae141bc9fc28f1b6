import type { Moment } from '#models/moments/moment.ts';
import type { MomentState } from '../store/state.ts';

/**
 * Whether another window or device records the moment. What is heard of its processing ends that. `isOwn`: it was recorded
 * here, which the service may still list when it has ended. `isColleagues`: of their recordings there is no list.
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
