import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

/** A broadcast that starts earlier than this before its session is a rehearsal. */
const earliestMs = 2 * 60 * 60_000;

type Shown = Pick<BroadcastWorkspaceProps, 'target' | 'phase' | 'stopped' | 'sentElsewhere'>;

/** Returns the start time of a paused or interrupted rehearsal, otherwise undefined. */
export function rehearsedSince({
  target,
  phase,
  stopped,
  sentElsewhere,
}: Shown): string | undefined {
  const { broadcast_id, broadcast_started_at: startedAt = '', session_starts_at = '' } = target;
  const isLeft = phase === 'paused' || phase === 'idle';
  if (!isLeft || stopped || sentElsewhere || broadcast_id === undefined) return undefined;
  return Date.parse(startedAt) < Date.parse(session_starts_at) - earliestMs ? startedAt : undefined;
}
