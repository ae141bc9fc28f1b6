import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

/** A talk may begin so much earlier than planned: what began before that was a rehearsal. */
const earliestMs = 2 * 60 * 60_000;

/**
 * Since when a broadcast has been open that was left in a rehearsal. Whoever goes on with it lets the audience read what was
 * rehearsed.
 */
export function rehearsedSince({
  target,
  phase,
  pauseReason,
  stopped,
  sentElsewhere,
}: Pick<
  BroadcastWorkspaceProps,
  'target' | 'phase' | 'pauseReason' | 'stopped' | 'sentElsewhere'
>): string | undefined {
  const { broadcast_id, broadcast_started_at: startedAt = '', session_starts_at = '' } = target;
  const isLeft = phase === 'paused' ? pauseReason === 'sleep' : phase === 'idle';
  if (!isLeft || stopped || sentElsewhere || broadcast_id === undefined) return undefined;
  return Date.parse(startedAt) < Date.parse(session_starts_at) - earliestMs ? startedAt : undefined;
}
