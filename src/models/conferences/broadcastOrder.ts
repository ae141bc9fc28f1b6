interface OrderedBroadcast {
  broadcast_id: number;
  /** Increases with each broadcast of a session. */
  sequence: number;
}

export interface NumberedBroadcast<Broadcast> {
  broadcast: Broadcast;
  /** The oldest broadcast has the number 1. */
  number: number;
}

/**
 * Returns the broadcasts of a session, newest first. Removes duplicates, because two pages of the service's list can
 * contain the same broadcast.
 */
export function conferenceBroadcastOrder<Broadcast extends OrderedBroadcast>(
  broadcasts: readonly Broadcast[],
): NumberedBroadcast<Broadcast>[] {
  const newestById = new Map(broadcasts.map((broadcast) => [broadcast.broadcast_id, broadcast]));
  return [...newestById.values()]
    .sort((one, other) => other.sequence - one.sequence || other.broadcast_id - one.broadcast_id)
    .map((broadcast, index) => ({ broadcast, number: newestById.size - index }));
}
