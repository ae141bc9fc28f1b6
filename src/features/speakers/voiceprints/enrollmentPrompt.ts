import { create } from 'zustand';
import { randomUuid } from '#base/random.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { voiceprintApi } from './api.ts';
import type { VoiceprintEnrollmentInput } from './enrollmentInput.ts';
import { trackVoiceprintHistory } from './historyStore.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { VoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';

interface EnrollmentOptions {
  /** The user records every sample, also where there is one already. */
  captureOnly?: boolean;
}

interface EnrollmentResult {
  voiceprint: VoiceprintRegistrationResult;
  /** Of the samples that the service has assessed. */
  flowId?: string;
}

/** Somebody waits until the user has given the samples of a voiceprint, or gives up. */
export interface VoiceprintEnrollmentPromptState {
  id: string;
  input: VoiceprintEnrollmentInput;
  /** The voiceprint that gets the sample; absent for a new one. */
  target?: Voiceprint;
  captureOnly: boolean;
  resolve(result: EnrollmentResult): void;
  reject(reason: Error): void;
}

/** The one question for samples that the application shows at a time. */
export const useVoiceprintEnrollmentPrompt = create<{ prompt?: VoiceprintEnrollmentPromptState }>()(
  () => ({}),
);

const stopped = (reason: string) => new DOMException(reason, 'AbortError');

/** Ends the question with this id. Without a result the user did not want to. */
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

/** Only the user could give more samples of their voice: how others were heard has to do. */
const isOfSomebodyElse = ({ source_kind, subject }: VoiceprintEnrollmentInput): boolean =>
  source_kind === 'moment' && subject === 'other';

/**
 * Makes a voiceprint of a sample. Where the service assesses samples, the user is asked for more of them; when they
 * would rather not, this fails with an "AbortError".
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
