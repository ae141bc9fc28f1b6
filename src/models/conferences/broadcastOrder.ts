interface OrderedBroadcast {
  broadcast_id: number;
  /** Grows with each broadcast of a session. */
  sequence: number;
}

export interface NumberedBroadcast<Broadcast> {
  broadcast: Broadcast;
  /** From 1 for the oldest. */
  number: number;
}

/** The broadcasts of a session, the newest first. Lists that are read part by part may name one twice. */
export function conferenceBroadcastOrder<Broadcast extends OrderedBroadcast>(
  broadcasts: readonly Broadcast[],
): NumberedBroadcast<Broadcast>[] {
  const known = new Map(broadcasts.map((broadcast) => [broadcast.broadcast_id, broadcast]));
  return [...known.values()]
    .sort((one, other) => other.sequence - one.sequence || other.broadcast_id - one.broadcast_id)
    .map((broadcast, index) => ({ broadcast, number: known.size - index }));
}
