import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { t } from '#i18n/texts.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { keyOfUnanswered, unansweredStart } from './unansweredStart.ts';

/** Whoever takes over has ended the broadcast of the other device, and nobody sends the talk. */
const retryDelaysMs = [500, 1500, 3000];

/**
 * It may have been opened although no answer came: that one is asked for again under the same key, and another one under
 * a new key.
 */
async function openNew(wanted: ConferenceRecordingTarget): Promise<number> {
  const { conference_id, session_id, broadcast_sequence } = wanted;
  const start = unansweredStart(wanted);
  try {
    const key = keyOfUnanswered(wanted) ?? randomUuid();
    start.write({ conference_id, session_id, broadcast_sequence, key, askedAtMs: Date.now() });
    const opened = await retry(
      () => organizerBroadcastApi.prepareConferenceBroadcast(conference_id, session_id, key),
      (failure, attempt) => (isRefusal(failure) ? undefined : retryDelaysMs[attempt]),
    );
    start.remove();
    return opened.broadcast_id;
  } catch (failure) {
    if (isRefusal(failure)) start.remove();
    throw failure;
  }
}

/** Has the service open a broadcast, or go on with the one that is named. Answers its id. */
export async function openBroadcast(wanted: ConferenceRecordingTarget): Promise<number> {
  const { conference_id, session_id, broadcast_id } = wanted;
  if (broadcast_id === undefined) return openNew(wanted);
  const resumed = await organizerBroadcastApi.prepareConferenceBroadcast(
    conference_id,
    session_id,
    // To ask for it twice is the same as to ask once.
    randomUuid(),
    broadcast_id,
  );
  if (resumed.broadcast_id === broadcast_id) return broadcast_id;
  throw new Error(t('conference.record.recoveryUnavailable'));
}
