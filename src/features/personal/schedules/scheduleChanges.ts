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

type Listener = (change: ScheduleChangeEvent) => void;

const listeners = new Set<Listener>();

/** Tells the listener of every change from now on. Gives its removal. */
export function subscribeScheduleChanges(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Says nothing when the session in which the change began has ended. */
export function publishScheduleChange(
  change: ScheduleChangeEvent,
  generation: SessionGeneration,
): void {
  if (!isCurrentSessionGeneration(generation)) return;
  for (const listener of listeners) {
    try {
      listener(change);
    } catch (failure) {
      // What is saved is saved.
      console.error('[schedule] a listener of the changes failed', failure);
    }
  }
}
