import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { t } from '#i18n/texts.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import {
  type ConferenceRecordingTarget,
  sameConferenceSession,
} from '#models/conferences/target.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { onSessionReset } from '#transport/session/generation.ts';

/** The delays between attempts to open a broadcast. They are short, because the audience is waiting. */
const retryDelaysMs = [500, 1500, 3000];

/**
 * The last request for a new broadcast, unless the service has answered it. If only the response was lost, the
 * broadcast is open, although no device sends it. The service returns the same broadcast for the same key.
 */
let unanswered: { target: ConferenceRecordingTarget; key: string } | undefined;
onSessionReset(() => {
  unanswered = undefined;
});

/** Returns the key of the last request for this broadcast if it got no response. */
export function keyOfUnanswered(target: ConferenceRecordingTarget): string | undefined {
  if (!unanswered || target.broadcast_id !== undefined) return undefined;
  const { target: wanted, key } = unanswered;
  const isSame =
    sameConferenceSession(wanted, target) &&
    wanted.broadcast_sequence === target.broadcast_sequence;
  return isSame ? key : undefined;
}

/**
 * Opens a new broadcast. If the response is lost, the next attempt sends the same key, so that no second broadcast is
 * opened.
 */
async function openNew(target: ConferenceRecordingTarget): Promise<number> {
  const { conference_id, session_id } = target;
  const key = keyOfUnanswered(target) ?? randomUuid();
  unanswered = { target, key };
  try {
    const opened = await retry(
      () => organizerBroadcastApi.prepareConferenceBroadcast(conference_id, session_id, key),
      (failure, attempt) => (isRefusal(failure) ? undefined : retryDelaysMs[attempt]),
    );
    unanswered = undefined;
    return opened.broadcast_id;
  } catch (failure) {
    if (isRefusal(failure)) unanswered = undefined;
    throw failure;
  }
}

/** Opens a new broadcast, or resumes the given one. Returns its id. */
export async function openBroadcast(target: ConferenceRecordingTarget): Promise<number> {
  const { conference_id, session_id, broadcast_id } = target;
  if (broadcast_id === undefined) return openNew(target);
  const resumed = await organizerBroadcastApi.prepareConferenceBroadcast(
    conference_id,
    session_id,
    // Resuming a broadcast twice has no further effect, so this key needn't be kept for a retry.
    randomUuid(),
    broadcast_id,
  );
  if (resumed.broadcast_id === broadcast_id) return broadcast_id;
  throw new Error(t('conference.record.recoveryUnavailable'));
}
