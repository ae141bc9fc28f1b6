import type { ConferenceBroadcastRecord } from '#models/conferences/broadcast.ts';

/** Whether the broadcast hasn't ended: a device is sending it, or can resume it. */
export const isOpenBroadcast = ({
  ended_at,
  live,
  resumable,
}: Pick<ConferenceBroadcastRecord, 'ended_at' | 'live' | 'resumable'>): boolean =>
  !ended_at && (live || resumable === true);
