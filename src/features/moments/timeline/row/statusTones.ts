/*
 * Maps each moment status to the text colour of its label.
 */
import type { MomentStatus } from '#models/moments/moment.ts';

export const statusTones: Record<MomentStatus, string> = {
  uploaded: 'text-muted',
  pending: 'text-warn',
  processing: 'text-blue',
  done: 'text-accent',
  failed: 'text-danger',
};
