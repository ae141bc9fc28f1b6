import type { SummaryTask } from '#records/summary/records.ts';

/** Whether nothing is left to do. */
export const isSettled = ({ status }: SummaryTask): boolean =>
  status === 'completed' || status === 'cancelled';

/** Whether a task should have been done by now. */
export const isOverdue = (task: SummaryTask): boolean =>
  !isSettled(task) && Date.parse(task.due_at ?? '') < Date.now();
