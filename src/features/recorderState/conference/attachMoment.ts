import { organizerBroadcastApi } from '#models/conferences/api.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { showConferenceAttachment } from '../changes.ts';
import { recordingMomentId } from '../recordingMomentId.ts';
import { findShownBroadcast, knownBroadcast } from './shownBroadcast.ts';

/**
 * Makes a moment the recording of a conference session. Never throws: the recorder's state shows whether that has
 * failed. A recording repeats this request after each reconnection and at its end. The repeated request names the
 * broadcast, so that the recording doesn't become public again if somebody has removed it from the session.
 */
export async function attachConferenceMoment(
  momentId: number,
  target: ConferenceRecordingTarget | undefined,
): Promise<void> {
  if (!target || momentId <= 0) return;
  showConferenceAttachment(target, 'attaching');
  const { conference_id, session_id, broadcast_id } = target;
  try {
    await organizerBroadcastApi.attachSessionMoment(
      conference_id,
      session_id,
      momentId,
      broadcast_id ?? knownBroadcast(momentId),
    );
  } catch (failure) {
    return showConferenceAttachment(target, 'failed', errorMessage(failure));
  }
  showConferenceAttachment(target, 'attached');
  // A recording that has ended may be uploaded late. By then, the session may have the broadcast of another recording.
  if (momentId === recordingMomentId())
    await findShownBroadcast(target, momentId).catch(() => undefined);
}
