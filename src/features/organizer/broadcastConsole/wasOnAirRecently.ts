/*
 * Looks up the traces that a recording left on this device, from the stored pointer to the
 * recording itself, and returns false as soon as one is missing or doesn't match.
 */
import { readRecording } from '#features/continuity/device/readRecordings.ts';
import { hasEnded } from '#features/continuity/lostRecording.ts';
import { associatedRecordingId } from '#features/continuity/opening/associations.ts';
import { wasLostRecently } from '#features/continuity/opening/lostRecently.ts';
import { conferenceRecordingPointerBroadcastId } from '#features/recorderState/conference/recoveryPointer.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';

/** Whether this device was sending the broadcast until a moment ago, and the user had not paused it. */
export function wasOnAirRecently(userId: number, target: ConferenceRecordingTarget): boolean {
  const { conference_id, session_id, broadcast_id } = target;
  const lostId = conferenceRecordingPointerBroadcastId(userId, conference_id, session_id);
  // Two missing ids would be equal, so the check for undefined keeps a target without a broadcast
  // from matching.
  if (lostId === undefined || lostId !== broadcast_id) return false;
  const recordingId = associatedRecordingId(userId, target);
  const recording = recordingId ? readRecording(userId, recordingId) : undefined;
  // A recording that has ended was not lost, however recent it is.
  if (!recording || hasEnded(recording.snapshot)) return false;
  return wasLostRecently(userId, recording);
}
