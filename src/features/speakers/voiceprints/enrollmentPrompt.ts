import { create } from 'zustand';
import { randomUuid } from '#base/random.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { VoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { voiceprintApi } from './api.ts';
import type { VoiceprintEnrollmentInput } from './enrollmentInput.ts';
import { trackVoiceprintHistory } from './historyStore.ts';

interface EnrollmentOptions {
  /** Set if the user must record every sample, even if a sample exists already. */
  captureOnly?: boolean;
}

interface EnrollmentResult {
  voiceprint: VoiceprintRegistrationResult;
  /** Id of the enrollment in which the service has assessed the samples. */
  flowId?: string;
}

/** Request for voice samples, which is open until the user has recorded the samples or closes the sheet. */
export interface VoiceprintEnrollmentPromptState {
  id: string;
  input: VoiceprintEnrollmentInput;
  /** Voiceprint to which the sample is added. Undefined for a new voiceprint. */
  target?: Voiceprint;
  captureOnly: boolean;
  resolve(result: EnrollmentResult): void;
  reject(reason: Error): void;
}

/** Stores the open request for voice samples. Only one request can be open at a time. */
export const useVoiceprintEnrollmentPrompt = create<{ prompt?: VoiceprintEnrollmentPromptState }>()(
  () => ({}),
);

const stopped = (reason: string) => new DOMException(reason, 'AbortError');

/** Closes the request with this id. Without a result, the request counts as cancelled. */
export function closeVoiceprintEnrollmentPrompt(id: string, result?: EnrollmentResult): void {
  const { prompt } = useVoiceprintEnrollmentPrompt.getState();
  if (prompt?.id !== id) return;
  useVoiceprintEnrollmentPrompt.setState({ prompt: undefined });
  if (result) prompt.resolve(result);
  else prompt.reject(stopped('Enrollment cancelled'));
}

onSessionReset(() => {
  const { prompt } = useVoiceprintEnrollmentPrompt.getState();
  if (prompt) closeVoiceprintEnrollmentPrompt(prompt.id);
});

/**
 * Whether the sample is another person's voice from a moment. The user can't record more samples of that person, so the
 * sample must be enough.
 */
const isOfSomebodyElse = ({ source_kind, subject }: VoiceprintEnrollmentInput): boolean =>
  source_kind === 'moment' && subject === 'other';

/**
 * Creates a voiceprint from a sample. If the service assesses samples, the user is asked to record more samples. Throws
 * an `AbortError` if the user cancels.
 */
export async function requestVoiceprintEnrollment(
  input: VoiceprintEnrollmentInput,
  { captureOnly = false }: EnrollmentOptions = {},
): Promise<EnrollmentResult> {
  const isSameSession = sessionGuard();
  const inSession = async <Answer>(call: Promise<Answer>): Promise<Answer> => {
    const answer = await call;
    if (!isSameSession()) throw stopped('Account changed');
    return answer;
  };

  const { assessed_enrollment_supported: isAssessed } = await inSession(
    voiceprintApi.getVoiceprintReviewCapabilities(),
  );
  if (!isAssessed || (isOfSomebodyElse(input) && !captureOnly)) {
    const voiceprint = await inSession(voiceprintApi.registerVoiceprint(input));
    trackVoiceprintHistory(voiceprint.history_reconciliation);
    return { voiceprint };
  }

  const targetId = input.merge_into_feature_id;
  const target = targetId ? await inSession(voiceprintApi.getVoiceprint(targetId)) : undefined;
  if (useVoiceprintEnrollmentPrompt.getState().prompt) throw new Error('Enrollment already open');
  return new Promise((resolve, reject) => {
    const prompt = { id: randomUuid(), input, target, captureOnly, resolve, reject };
    useVoiceprintEnrollmentPrompt.setState({ prompt });
  });
}
