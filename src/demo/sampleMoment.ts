import type { Moment } from '#models/moments/moment.ts';

/** Returns a sample moment that exists only on the demo page. */
export const sampleMoment = (moment: Pick<Moment, 'id' | 'title'> & Partial<Moment>): Moment => ({
  type: 'conversation',
  status: 'done',
  processing_generation: 1,
  realtime_finalization_accepted: false,
  transcript_revision: 0,
  transcript_user_edited: false,
  ...moment,
});
