import type { Moment } from '#models/moments/moment.ts';

/** A recording that exists on its page only. */
export const sampleMoment = (moment: Pick<Moment, 'id' | 'title'> & Partial<Moment>): Moment => ({
  type: 'conversation',
  status: 'done',
  processing_generation: 1,
  realtime_finalization_accepted: false,
  transcript_revision: 0,
  transcript_user_edited: false,
  ...moment,
});
