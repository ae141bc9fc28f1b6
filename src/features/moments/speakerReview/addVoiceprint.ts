/*
 * Enrolls a speaker's voice from a moment and writes the progress to the state of the review. The
 * request is stored before it is sent and removed once it has succeeded or failed for good. After
 * a failure that may be retried it stays, so the next call sends the same request with the same
 * idempotency key.
 */
import { normalizeName } from '#base/normalizeName.ts';
import { randomUuid } from '#base/random.ts';
import { renamedSpeaker } from '#features/speakers/renamedSpeaker.ts';
import type { VoiceprintEnrollmentInput } from '#features/speakers/voiceprints/enrollmentInput.ts';
import { requestVoiceprintEnrollment } from '#features/speakers/voiceprints/enrollmentPrompt.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isAbortError, isRetryableError } from '#transport/failures/errors.ts';
import { type ReviewAccess, type SpeakerProgress, withSpeaker } from './reviewProgress.ts';
import type { SpeakerReviewChoice } from './speakerChoice.ts';

/**
 * Each call creates a new idempotency key, so a retry must reuse the stored result. An unspecified
 * subject is sent as 'other', but a person is linked only if the user's choice says 'other'
 * itself.
 */
const enrollmentOf = (
  momentId: number,
  { speaker_id, display_name, subject, relation_id }: SpeakerReviewChoice,
): VoiceprintEnrollmentInput => ({
  source_kind: 'moment',
  moment_id: momentId,
  speaker_id,
  display_name: normalizeName(display_name),
  subject: subject === 'self' ? 'self' : 'other',
  link_relation_id: subject === 'other' ? relation_id : undefined,
  idempotency_key: randomUuid(),
});

/** Creates a voiceprint from a speaker's voice in the moment. Resolves to whether this succeeded. */
export async function addVoiceprint(
  { get, set, guard }: ReviewAccess,
  momentId: number,
  choice: SpeakerReviewChoice,
  nameBefore: string,
): Promise<boolean> {
  const { speaker_id, display_name } = choice;
  const { registering, speakers } = get();
  // Only one enrollment runs at a time, whichever speaker it is for.
  if (speakers[speaker_id]?.answer || registering) return false;
  const isCurrent = guard();
  const change = (step: SpeakerProgress) =>
    set((progress) => withSpeaker(progress, speaker_id, step));
  set({ registering: true, error: undefined });
  try {
    // A stored request wins over the current choice, even if the name has changed since.
    const request =
      speakers[speaker_id]?.unansweredEnrollment ??
      enrollmentOf(
        momentId,
        // If the user has typed another name, the speaker may not be the linked person.
        await renamedSpeaker({ ...choice, display_name: nameBefore }, display_name),
      );
    if (!isCurrent()) return false;
    // Must happen before the request is sent. Otherwise, a failure would leave nothing to repeat.
    change({ unansweredEnrollment: request });
    const { voiceprint } = await requestVoiceprintEnrollment(request);
    if (!isCurrent()) return false;
    // The store gets the voiceprint first, so that `addedFeatureId` refers to one that it
    // contains.
    useVoiceprintStore.getState().upsert(voiceprint);
    change({ addedFeatureId: voiceprint.feature_id, unansweredEnrollment: undefined });
    return true;
  } catch (failure) {
    if (!isCurrent()) return false;
    const isCancelled = isAbortError(failure);
    // Forget the request, so that the next one can use another name. Only a retry has to send the same request.
    if (isCancelled || !isRetryableError(failure)) change({ unansweredEnrollment: undefined });
    const message = errorMessage(failure, t('speakerReview.voiceprintSaveFailed'));
    // A cancelled enrollment shows no error.
    set({ error: isCancelled ? undefined : message });
    return false;
  } finally {
    set({ registering: false });
  }
}
