import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';

/** A broadcast that the service has opened, so it has an id. */
export type OpenedBroadcast = ConferenceRecordingTarget & BroadcastIds;

export const isOpened = (target?: ConferenceRecordingTarget): target is OpenedBroadcast =>
  target?.broadcast_id !== undefined;

/** Returns the next broadcast of the session, to be opened after the given one has ended. */
export const broadcastAfter = ({
  broadcast_id: _ended,
  ...target
}: ConferenceRecordingTarget): ConferenceRecordingTarget => ({
  ...target,
  broadcast_sequence: (target.broadcast_sequence ?? 0) + 1,
  new_broadcast: true,
});

/** Returns the last broadcast of the session, which has ended before the given one was opened. */
export const broadcastBefore = (
  { new_broadcast: _next, ...target }: ConferenceRecordingTarget,
  broadcast_id: number,
): ConferenceRecordingTarget => ({
  ...target,
  broadcast_id,
  broadcast_sequence: target.broadcast_sequence! - 1,
});
