import { organizerBroadcastApi } from '#models/conferences/api.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { showConferenceAttachment } from '../changes.ts';
import { useRecorderStore } from '../recorderStore.ts';

/** The session whose audience follows what is recorded now. Whoever was shut out records for themselves. */
export const followedBy = (
  target: ConferenceRecordingTarget | undefined,
): ConferenceRecordingTarget | undefined =>
  useRecorderStore.getState().conferenceLoss === 'shutOut' ? undefined : target;

/** Makes a moment the recording of the conference session. The recorder shows how that goes; it never fails here. */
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
