import type { ActivityMilestoneProgress, MilestoneCompletionRecord } from './records.ts';

/** Whether the user can work on a milestone now. */
export const isStageOpen = (
  { kind }: MilestoneCompletionRecord,
  status: ActivityMilestoneProgress['status'],
): boolean => kind !== 'unspecified' && (status === 'available' || status === 'in_progress');
