import { randomUuid } from '#base/random.ts';

/** An edit that the user has begun. `startedAt` is in milliseconds since the epoch. */
export interface BehaviorEditSession {
  id: string;
  startedAt: number;
}

export const beginEditSession = (): BehaviorEditSession => ({
  id: randomUuid(),
  startedAt: Date.now(),
});
