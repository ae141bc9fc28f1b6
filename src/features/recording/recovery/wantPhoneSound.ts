import { noteWantedRecording } from '#features/microphone/native/sessionMetadata.ts';
import { needsConsent, orphanedRecordingPrefix } from '#features/upload/copies/copy.ts';
import { recordings } from '#features/upload/copies/copyStore.ts';
import { recordingsOf } from '#features/upload/copies/soundOfMoment.ts';
import { deliverNow } from '#features/upload/sending/deliver.ts';

/**
 * Adds the sound that the phone has recorded without its page to the recording's moment. Sound that the phone hands over
 * later is added automatically.
 */
export async function wantPhoneSound(ownerId: number, recordingKey: string): Promise<void> {
  noteWantedRecording(recordingKey);
  for (const copy of await recordingsOf(ownerId)) {
    const { localId, target } = copy;
    const fallback = target?.fallback;
    const isAsked = fallback?.idempotencyKey === orphanedRecordingPrefix + recordingKey;
    if (!isAsked || !needsConsent(copy)) continue;
    const itsMoment = { ...target, fallback: { ...fallback, idempotencyKey: recordingKey } };
    await recordings.change(localId, () => ({ target: itsMoment, error: undefined }));
    void deliverNow(localId).catch(() => {});
  }
}
