import { isNoSpeechFailure } from '../noSpeech.ts';
import type { Moment, MomentStatus } from '../records.ts';

/** How far a moment is, as lists show it. */
export function timelineStatus(
  moment: Moment,
  summaryJobs: Record<number, unknown>,
): MomentStatus | 'no-speech' {
  if (moment.id in summaryJobs) return 'processing';
  return isNoSpeechFailure(moment) ? 'no-speech' : moment.status;
}
