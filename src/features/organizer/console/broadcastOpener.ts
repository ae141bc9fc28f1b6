import { randomUuid } from '#base/random.ts';
import { ownBroadcastApi } from '#records/conferences/api.ts';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import { isRetryableError } from '#transport/failures/errors.ts';

const nameOf = ({ new_broadcast, broadcast_id, broadcast_sequence }: ConferenceRecordingTarget) =>
  JSON.stringify([new_broadcast, broadcast_id, broadcast_sequence]);

/**
 * Has the service open broadcasts. It may have opened one although no answer came: that one is asked for again under the
 * same key, and another one under a new key.
 */
export class BroadcastOpener {
  #unanswered?: { name: string; key: string };

  /** The service may hold the broadcast for this device already. */
  mayHaveOpened(wanted: ConferenceRecordingTarget): boolean {
    return this.#unanswered?.name === nameOf(wanted);
  }

  /** Answers the id of the broadcast. */
  async open(wanted: ConferenceRecordingTarget, resumedId?: number): Promise<number> {
    if (!this.mayHaveOpened(wanted)) this.#unanswered = { name: nameOf(wanted), key: randomUuid() };
    const { conference_id, session_id } = wanted;
    const { key } = this.#unanswered!;
    try {
      const opened = await ownBroadcastApi.prepareConferenceBroadcast(
        conference_id,
        session_id,
        key,
        resumedId,
      );
      this.#unanswered = undefined;
      return opened.broadcast_id;
    } catch (failure) {
      if (!isRetryableError(failure)) this.#unanswered = undefined;
      throw failure;
    }
  }
}
