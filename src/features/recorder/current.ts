import { currentSessionGeneration } from '#transport/session/generation.ts';

let starts = 0;

/** Tells whether the recording that a step belongs to is still the one of this page, for the same user. */
export type IsCurrent = () => boolean;

/** Whatever still runs for the former recording must not touch the next, if there is one. Gives the guard of that one. */
export function leaveFormerRecording(): IsCurrent {
  starts += 1;
  return recordingGuard();
}

/** Taken when a step begins, and asked after everything that it has waited for. */
export function recordingGuard(): IsCurrent {
  const start = starts;
  const generation = currentSessionGeneration();
  return () => start === starts && generation === currentSessionGeneration();
}

/** Names the running recording among all that this page has made. */
export const recordingCount = (): number => starts;
