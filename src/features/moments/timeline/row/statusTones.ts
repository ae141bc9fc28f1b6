import type { MomentStatus } from '#models/moments/moment.ts';

/** The colour in which each state is written. */
export const statusTones: Record<MomentStatus, string> = {
  uploaded: 'text-muted',
  pending: 'text-warn',
  processing: 'text-blue',
  done: 'text-accent',
  failed: 'text-danger',
};
