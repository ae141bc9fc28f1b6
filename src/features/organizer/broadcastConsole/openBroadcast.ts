import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { organizerBroadcastApi } from '#models/conferences/api.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { t } from '#i18n/texts.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { keyOfUnanswered, unansweredStart } from './unansweredStart.ts';

/** The delays between attempts to open a broadcast. They are short, because the audience is waiting. */
const retryDelaysMs = [500, 1500, 3000];

/**
 * Opens a new broadcast. If the response is lost, the next attempt sends the same key, so that no second broadcast is
 * opened.
 */
async function openNew(target: ConferenceRecordingTarget): Promise<number> {
  const { conference_id, session_id, broadcast_sequence } = target;
  const start = unansweredStart(target);
  try {
    const key = keyOfUnanswered(target) ?? randomUuid();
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
