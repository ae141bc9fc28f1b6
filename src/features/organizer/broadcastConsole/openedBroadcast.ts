import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';

/** A broadcast that the service knows. */
export type OpenedBroadcast = ConferenceRecordingTarget & BroadcastIds;

export const isOpened = (target?: ConferenceRecordingTarget): target is OpenedBroadcast =>
  target?.broadcast_id !== undefined;

/** What is to be opened once a broadcast is over. */
export const broadcastAfter = ({
  broadcast_id: _ended,
  ...target
}: ConferenceRecordingTarget): ConferenceRecordingTarget => ({
  ...target,
  broadcast_sequence: (target.broadcast_sequence ?? 0) + 1,
  new_broadcast: true,
});
