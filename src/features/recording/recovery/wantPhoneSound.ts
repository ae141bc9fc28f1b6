import { keyThatAsksFirst, needsConsent } from '#features/upload/copies/consent.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { recordingsOf } from '#features/upload/copies/soundOfMoment.ts';
import { deliverNow } from '#features/upload/sending/deliver.ts';

/** Adds a copy to its recording's moment, if the copy waits for the user's consent. */
export async function addCopyToMoment(localId: string, recordingKey: string): Promise<void> {
  const added = await recordings.change(localId, (copy) => {
    const fallback = copy.target?.fallback;
    const isAsked = fallback?.idempotencyKey === keyThatAsksFirst(recordingKey);
    if (!isAsked || !needsConsent(copy)) return undefined;
    const itsMoment = { ...copy.target, fallback: { ...fallback, idempotencyKey: recordingKey } };
    return { target: itsMoment, error: undefined };
  });
  if (added) void deliverNow(localId).catch(() => {});
}

/** Adds the sound that the phone has recorded without its page, and has already handed over, to the recording's moment. */
export async function wantPhoneSound(ownerId: number, recordingKey: string): Promise<void> {
  for (const { localId } of await recordingsOf(ownerId))
    await addCopyToMoment(localId, recordingKey);
}
