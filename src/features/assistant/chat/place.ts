import type { MomentContext } from '#routing/assistantTask.ts';

/** Where a chat page stands. */
export interface ChatPlace {
  /**
   * A thread of the workspace frame, whose sidebar lists the others; a page of its own with a list beside it; or a panel
   * beside or over another page.
   */
  kind: 'thread' | 'page' | 'panel';
  /** Absent for personal threads. */
  projectId?: string;
  /** What the user was looking at. Every new turn is about it. */
  defaultMoment?: MomentContext;
}
