import { organizerBroadcastApi } from '#models/conferences/api.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { showConferenceAttachment } from '../changes.ts';
import { useRecorderStore } from '../recorderStore.ts';

/**
 * Returns the session whose audience follows the current recording, or undefined if the user no longer organizes that
 * session.
 */
export const followedBy = (
  target: ConferenceRecordingTarget | undefined,
): ConferenceRecordingTarget | undefined =>
  useRecorderStore.getState().conferenceLoss === 'shutOut' ? undefined : target;

/**
 * Makes a moment the recording of a conference session. Never throws: the recorder's state shows whether that has
 * failed.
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
      broadcast_id,
    );
    showConferenceAttachment(target, 'attached');
  } catch (failure) {
    showConferenceAttachment(target, 'failed', errorMessage(failure));
  }
}
