import type { Moment } from '#models/moments/moment.ts';
import type { MomentState } from '../store/state.ts';

/**
 * Whether another window or device is recording the moment. Progress of its upload or processing means that the
 * recording has ended. Set `isOwn` for a moment that was recorded in this window, because the service may still list
 * its run. Set `isColleagues` for a colleague's moment, because `recordingRuns` contains only the user's own.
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
