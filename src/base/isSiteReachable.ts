import { singleFlight } from './singleFlight.ts';

/** How long to wait for a response. Doubles after each timeout. */
let patienceMs = 5000;
const longestPatienceMs = 60_000;

/** Whether the client's site responds. Check this before a reload, because a failed reload would lose the open page. */
export const isSiteReachable: () => Promise<boolean> = singleFlight(async () => {
  const late = AbortSignal.timeout(patienceMs);
  try {
    // Use GET, as some networks refuse HEAD.
    const { ok, body } = await fetch('/', { cache: 'no-store', signal: late });
    void body?.cancel();
    return ok;
  } catch {
    if (late.aborted) patienceMs = Math.min(patienceMs * 2, longestPatienceMs);
    return false;
  }
});
