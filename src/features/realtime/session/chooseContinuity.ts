/*
 * Picks how a recording is continued: not at all without an owner, through the conference if there
 * is a target, and otherwise as a personal recording. The personal path receives callbacks with
 * which it can check for local media and for the moment.
 */
import { momentsApi } from '#records/moments/api.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import type { OpenedContinuity } from '../continue/newContinuity.ts';
import { openConferenceRecordingContinuity } from '../continue/openConference.ts';
import { openPersonalRecordingContinuity } from '../continue/openPersonal.ts';
import type { RealtimeSessionPlan } from './sessionPlan.ts';

async function hasAvailableMoment(momentId: number): Promise<boolean> {
  try {
    await momentsApi.getMoment(momentId);
    return true;
  } catch (failure) {
    // Only a missing moment counts as unavailable. Other failures, such as a lost connection, are
    // thrown on, so they aren't mistaken for a deletion.
    if (isNotFoundError(failure)) return false;
    throw failure;
  }
}

/** The managed recording of a start. Without a user there is none. */
export async function chooseContinuity(
  { ownerId, conferenceTarget: target, checkpoint, startNew, hasLocalMedia }: RealtimeSessionPlan,
  sampleRate: number,
): Promise<OpenedContinuity | undefined> {
  if (ownerId === undefined) return undefined;
  if (target)
    return openConferenceRecordingContinuity({ ownerId, sampleRate, target, recovery: checkpoint });
  return openPersonalRecordingContinuity(ownerId, sampleRate, {
    startNew,
    hasLocalMedia: (id) => hasLocalMedia(ownerId, id),
    hasAvailableMoment,
  });
}
