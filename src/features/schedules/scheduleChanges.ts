import { createListeners } from '#base/listeners.ts';
import {
  isCurrentSessionGeneration,
  type SessionGeneration,
} from '#transport/session/generation.ts';
import type { ScheduleEvent, ScheduleEventReminder } from './schedule.ts';

/** A change that this client has made to the user's appointments. "invalidate" if the details are unknown. */
export type ScheduleChangeEvent =
  | { type: 'saved'; event: ScheduleEvent }
  | { type: 'deleted'; scheduleId: string }
  | { type: 'acknowledged'; scheduleId: string; reminder: ScheduleEventReminder }
  | { type: 'invalidate' };

/** An error in a listener is only logged, so that a successful change doesn't look like a failed one. */
const changes = createListeners<[change: ScheduleChangeEvent]>((failure) =>
  console.error('[schedule] a listener failed after a change', failure),
);

/** Calls the listener after each change. Returns a function that removes the listener. */
export const subscribeScheduleChanges = changes.add;

/** Passes a change to the listeners. Does nothing if the session in which the change began has ended. */
export function publishScheduleChange(
  change: ScheduleChangeEvent,
  generation: SessionGeneration,
): void {
  if (isCurrentSessionGeneration(generation)) changes.tell(change);
}
