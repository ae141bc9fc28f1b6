import type { MomentStatus } from '#models/moments/moment.ts';

/** The text colour for each status. */
export const statusTones: Record<MomentStatus, string> = {
  uploaded: 'text-muted',
  pending: 'text-warn',
  processing: 'text-blue',
  done: 'text-accent',
  failed: 'text-danger',
};
