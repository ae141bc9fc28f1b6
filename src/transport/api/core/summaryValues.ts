/*
 * Ties the client's words for the states of summary runs and their tasks to the schema's enum
 * values.
 */
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';

/** The words for summaries, each with its value on the wire. */
export const SUMMARY_RUN_STATUS_PB = {
  queued: RunStatus.QUEUED,
  running: RunStatus.RUNNING,
  completed: RunStatus.COMPLETED,
  failed: RunStatus.FAILED,
  cancelled: RunStatus.CANCELLED,
} as const;

/**
 * Active work is "in_progress" for a task but "running" for a run, and tasks have no word for
 * failure.
 */
export const SUMMARY_TASK_STATUS_PB = {
  pending: TaskStatus.PENDING,
  in_progress: TaskStatus.IN_PROGRESS,
  completed: TaskStatus.COMPLETED,
  cancelled: TaskStatus.CANCELLED,
} as const;
