import type { GrowthHome } from '../home.ts';

const weekMs = 7 * 24 * 60 * 60 * 1000;

/** Returns the points that are missing for a level, and the days that the user needs at the pace of the last week. */
export function unlockEstimate(
  { level, recent_ledger }: Pick<GrowthHome, 'level' | 'recent_ledger'>,
  required: number,
  now = Date.now(),
): { gap: number; average: number; days?: number } {
  const gap = Math.max(0, required - level.total_xp);
  const earned = recent_ledger.reduce((sum, { xp_delta, created_at }) => {
    const age = now - Date.parse(created_at ?? '');
    return xp_delta > 0 && age <= weekMs ? sum + xp_delta : sum;
  }, 0);
  const average = Math.round(earned / 7);
  return { gap, average, days: average > 0 ? Math.ceil(gap / average) : undefined };
}
