import { createListeners } from '#base/listeners.ts';
import {
  isCurrentSessionGeneration,
  type SessionGeneration,
} from '#transport/session/generation.ts';
import type { ScheduleEvent, ScheduleEventReminder } from './schedule.ts';

/** What this client changed in the user's schedule; "invalidate" when it cannot tell what. */
export type ScheduleChangeEvent =
  | { type: 'saved'; event: ScheduleEvent }
  | { type: 'deleted'; scheduleId: string }
  | { type: 'acknowledged'; scheduleId: string; reminder: ScheduleEventReminder }
  | { type: 'invalidate' };

/** What is saved is saved, whatever becomes of those who hear of it. */
const changes = createListeners<[change: ScheduleChangeEvent]>((failure) =>
  console.error('[schedule] a listener of the changes failed', failure),
);

/** Tells the listener of every change from now on. Gives its removal. */
export const subscribeScheduleChanges = changes.add;

/** Says nothing when the session in which the change began has ended. */
export function publishScheduleChange(
  change: ScheduleChangeEvent,
  generation: SessionGeneration,
): void {
  if (isCurrentSessionGeneration(generation)) changes.tell(change);
}
