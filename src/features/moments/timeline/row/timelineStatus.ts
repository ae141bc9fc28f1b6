/*
 * Chooses the status to display. An entry in `summaryJobs` wins, whatever its value, then a
 * no-speech failure, and otherwise the stored status applies.
 */
import type { Moment, MomentStatus } from '#models/moments/moment.ts';
import { isNoSpeechFailure } from '#models/moments/noSpeech.ts';

export type MomentDisplayStatus = MomentStatus | 'no-speech';

export const momentDisplayStatus = (moment: Moment): MomentDisplayStatus =>
  isNoSpeechFailure(moment) ? 'no-speech' : moment.status;

/** Returns the status that lists show for a moment. */
export const timelineStatus = (
  moment: Moment,
  summaryJobs: Record<number, unknown>,
): MomentDisplayStatus => (moment.id in summaryJobs ? 'processing' : momentDisplayStatus(moment));
