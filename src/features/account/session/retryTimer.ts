import { onSessionReset } from '#transport/session/generation.ts';

let timer: ReturnType<typeof setTimeout> | undefined;

export const cancelRetry = (): void => clearTimeout(timer);

/** Tries again later to complete the session. Only the newest of these waits counts, and none outlasts its session. */
export function retryLater(milliseconds: number, work: () => unknown): void {
  cancelRetry();
  timer = setTimeout(work, milliseconds);
}

onSessionReset(cancelRetry);
