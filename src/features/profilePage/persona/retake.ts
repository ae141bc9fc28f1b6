import { createStore } from 'zustand';
import { randomUuid } from '#base/random.ts';
import { errorCode, errorStatus } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { personaApi } from '#features/profile/api.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import type { PersonalityAssessment } from '#features/profile/persona/personalityAssessment.ts';
import type { PersonalitySubmission } from '#features/profile/persona/personalitySubmission.ts';

export interface RetakeState {
  open: boolean;
  assessment?: PersonalityAssessment;
  /** One answer for each question. */
  values: readonly number[];
  loading: boolean;
  /** The error of the request for the questions. */
  error?: unknown;
  saving: boolean;
  /**
   * Set if the response to a submission was lost. The answers are then locked until the same submission has been
   * repeated.
   */
  unresolved: boolean;
}

/** The result of an action, which the user sees in a toast. */
export type RetakeResult =
  | 'saved'
  | 'notReady'
  | 'loadFailed'
  | 'conflict'
  | 'unknown'
  | 'saveFailed';

const closed: RetakeState = {
  open: false,
  assessment: undefined,
  values: [],
  loading: false,
  error: undefined,
  saving: false,
  unresolved: false,
};

const conflicts = new Set([
  'PROFILE_PERSONALITY_ASSESSMENT_CONFLICT',
  'PROFILE_RESOURCE_IDEMPOTENCY_CONFLICT',
]);
const isNotReady = (failure: unknown) =>
  errorCode(failure) === 'PROFILE_PERSONALITY_ASSESSMENT_NOT_READY';

/**
 * Whether the service has rejected the submission. After other errors, it is unknown whether the answers were saved.
 */
function isAnswered(failure: unknown): boolean {
  const status = errorStatus(failure);
  return status !== undefined && status !== 408 && status < 500;
}

const profile = useProfileStore.getState;

/**
 * Creates the state and the actions for repeating the questionnaire. The actions return the result that the user should
 * see.
 */
export function createRetake() {
  const store = createStore<RetakeState>()(() => closed);
  const { getState, setState } = store;
  /** Identifies the latest request for the questions. Responses to older requests are ignored. */
  let newest = {};
  let pending: PersonalitySubmission | undefined;

  function end(result: RetakeResult): RetakeResult {
    pending = undefined;
    setState(closed);
    return result;
  }

  async function load(previous?: PersonalitySubmission): Promise<RetakeResult | undefined> {
    const mine = (newest = {});
    const isSameSession = sessionGuard();
    const isWanted = () => newest === mine && isSameSession();
    setState({ loading: true, assessment: undefined, error: undefined });
    try {
      const assessment = await personaApi.getProfilePersonalityAssessment();
      if (!isWanted()) return undefined;
      const { questions, scale, revision, questionnaire_version } = assessment;
      if (BigInt(profile().onboarding?.revision ?? 0) > BigInt(revision))
        throw new Error('Stale assessment snapshot');
      profile().applyPersonalitySnapshot(assessment);
      const isSame = previous?.expected_questionnaire_version === questionnaire_version;
      const values = isSame ? previous.values : questions.map(() => scale.default_value);
      setState({ assessment, values, loading: false });
      return undefined;
    } catch (error) {
      if (!isWanted()) return undefined;
      if (isNotReady(error)) {
        void profile().loadOnboarding();
        return end('notReady');
      }
      setState({ loading: false, error });
      return 'loadFailed';
    }
  }

  async function send(submission: PersonalitySubmission): Promise<void> {
    const { assessment, replayed } =
      await personaApi.submitProfilePersonalityAssessment(submission);
    // If the same submission was sent twice, the response contains an old state, so load the current state.
    const current = replayed ? await personaApi.getProfilePersonalityAssessment() : assessment;
    if (!profile().applyPersonalitySnapshot(current)) await profile().loadOnboarding();
  }

  async function explain(
    failure: unknown,
    submission: PersonalitySubmission,
  ): Promise<RetakeResult | undefined> {
    if (!isAnswered(failure)) {
      setState({ unresolved: true });
      return 'unknown';
    }
    pending = undefined;
    setState({ unresolved: false });
    if (conflicts.has(errorCode(failure))) return (await load(submission)) ?? 'conflict';
    if (!isNotReady(failure)) return 'saveFailed';
    void profile().loadOnboarding();
    return end('notReady');
  }

  return {
    store,
    reload: () => load(),

    start(): Promise<RetakeResult | undefined> {
      pending = undefined;
      setState({ ...closed, open: true });
      return load();
    },

    setValue(at: number, value: number): void {
      const { saving, values } = getState();
      if (!saving && !pending) setState({ values: values.with(at, value) });
    },

    close(): void {
      if (getState().saving) return;
      newest = {};
      setState({ open: false });
      if (pending) void profile().loadOnboarding();
    },

    async submit(): Promise<RetakeResult | undefined> {
      const { assessment, loading, saving, values } = getState();
      if (!assessment || loading || saving) return undefined;
      const isSameSession = sessionGuard();
      const submission = (pending ??= {
        values,
        expected_revision: assessment.revision,
        expected_questionnaire_version: assessment.questionnaire_version,
        idempotency_key: randomUuid(),
      });
      setState({ saving: true });
      try {
        await send(submission);
        return isSameSession() ? end('saved') : undefined;
      } catch (failure) {
        return isSameSession() ? await explain(failure, submission) : undefined;
      } finally {
        setState({ saving: false });
      }
    },
  };
}
