import { randomUuid } from '#base/random.ts';
import { normalizeName } from '#base/normalizeName.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isAbortError, isRetryableError } from '#transport/failures/errors.ts';
import { renamedSpeaker } from '#features/speakers/renamedSpeaker.ts';
import type { VoiceprintEnrollmentInput } from '#features/speakers/voiceprints/enrollmentInput.ts';
import { requestVoiceprintEnrollment } from '#features/speakers/voiceprints/enrollmentPrompt.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import type { SpeakerReviewChoice } from './candidates.ts';
import { type ReviewAccess, withSpeaker } from './reviewProgress.ts';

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
  if (speakers[speaker_id]?.answer || registering) return false;
  const isCurrent = guard();
  set({ registering: true, error: undefined });
  try {
    const registration =
      speakers[speaker_id]?.registration ??
      enrollmentOf(
        momentId,
        await renamedSpeaker({ ...choice, display_name: nameBefore }, display_name),
      );
    if (!isCurrent()) return false;
    set((progress) => withSpeaker(progress, speaker_id, { registration }));
    const { voiceprint } = await requestVoiceprintEnrollment(registration);
    if (!isCurrent()) return false;
    useVoiceprintStore.getState().upsert(voiceprint);
    const step = { addedFeatureId: voiceprint.feature_id, registration: undefined };
    set((progress) => withSpeaker(progress, speaker_id, step));
    return true;
  } catch (failure) {
    if (!isCurrent()) return false;
    // After the user has cancelled, forget the request, so that the next request can use another name.
    const isGivenUp = isAbortError(failure);
    set((progress) => ({
      ...((isGivenUp || !isRetryableError(failure)) &&
        withSpeaker(progress, speaker_id, { registration: undefined })),
      error: isGivenUp ? undefined : errorMessage(failure, t('speakerReview.voiceprintSaveFailed')),
    }));
    return false;
  } finally {
    set({ registering: false });
  }
}
