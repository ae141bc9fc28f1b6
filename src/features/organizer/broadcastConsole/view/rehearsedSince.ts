import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

const minuteMs = 60_000;

type Shown = Pick<
  BroadcastWorkspaceProps,
  'target' | 'phase' | 'stopped' | 'sentElsewhere' | 'pausedAtMs'
>;

/** Returns the start time of a paused or interrupted rehearsal, otherwise undefined. */
export function rehearsedSince({
  target,
  phase,
  stopped,
  sentElsewhere,
  pausedAtMs,
}: Shown): string | undefined {
  const { broadcast_id, broadcast_started_at: startedAt = '', session_starts_at = '' } = target;
  const isLeft = phase === 'paused' || phase === 'idle';
  if (!isLeft || stopped || sentElsewhere || broadcast_id === undefined) return undefined;
  const plannedMs = Date.parse(session_starts_at);
  const aheadMs = plannedMs - Date.parse(startedAt);
  // A talk may begin a little early, and be paused later. If the start of the pause is unknown, only a broadcast that
  // began long before the planned time counts as a rehearsal.
  const isRehearsal =
    pausedAtMs === undefined
      ? aheadMs > 120 * minuteMs
      : aheadMs > 10 * minuteMs && pausedAtMs < plannedMs;
  return isRehearsal ? startedAt : undefined;
}
