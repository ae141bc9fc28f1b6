import { singleFlight } from './singleFlight.ts';

/** How long to wait for a response, in milliseconds. Doubles after each timeout. */
let patience = 5000;
const longestPatience = 60_000;

/** Whether the client's site responds. Check this before a reload, because a failed reload would lose the open page. */
export const isSiteReachable: () => Promise<boolean> = singleFlight(async () => {
  const late = AbortSignal.timeout(patience);
  try {
    // Use GET, as some networks refuse HEAD.
    const { ok, body } = await fetch('/', { cache: 'no-store', signal: late });
    void body?.cancel();
    return ok;
  } catch {
    if (late.aborted) patience = Math.min(patience * 2, longestPatience);
    return false;
  }
});
