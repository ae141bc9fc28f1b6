import type { MomentContext } from '#routing/assistantTask.ts';

/** Describes where a chat is shown. */
export interface ChatPlace {
  /**
   * `thread` is a thread in the workspace, whose sidebar lists all threads. `page` is a page with its own list of
   * threads. `panel` is a panel beside or above another page.
   */
  kind: 'thread' | 'page' | 'panel';
  /** Undefined for personal threads. */
  projectId?: string;
  /** The moment that the user is looking at. The chat attaches this moment to the next question. */
  defaultMoment?: MomentContext;
}
