import { singleFlight } from './singleFlight.ts';

/** In milliseconds. Each answer that comes too late makes the next wait longer. */
let patience = 5000;
const longestPatience = 60_000;

/** Whether a reload would find the client again. Where it would not, the user must be left with the page they have. */
export const isSiteReachable: () => Promise<boolean> = singleFlight(async () => {
  const late = AbortSignal.timeout(patience);
  try {
    // Some networks refuse every other method.
    const { ok, body } = await fetch('/', { cache: 'no-store', signal: late });
    void body?.cancel();
    return ok;
  } catch {
    if (late.aborted) patience = Math.min(patience * 2, longestPatience);
    return false;
  }
});
