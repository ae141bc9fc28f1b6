import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';

/** Nobody has ended the broadcast: somebody sends it, or can go on with it. */
export const isOpenBroadcast = ({
  ended_at,
  live,
  resumable,
}: Pick<ConferenceBroadcastRecord, 'ended_at' | 'live' | 'resumable'>): boolean =>
  !ended_at && (live || resumable === true);
