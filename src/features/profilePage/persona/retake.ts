import { createStore } from 'zustand';
import { randomUuid } from '#base/random.ts';
import { personaApi } from '#features/profile/api.ts';
import type { PersonalityAssessment } from '#features/profile/persona/personalityAssessment.ts';
import type { PersonalitySubmission } from '#features/profile/persona/personalitySubmission.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { errorCode, errorStatus } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';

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
   * The submission whose response was lost. The answers are then locked until the same submission has been repeated.
   */
  unconfirmed?: PersonalitySubmission;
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
  unconfirmed: undefined,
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
function isRejected(failure: unknown): boolean {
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
  let latestLoad = {};

  function close(result: RetakeResult): RetakeResult {
    setState(closed);
    return result;
  }

  /** Closes the questionnaire because the user has no persona yet. */
  function closeUnready(): RetakeResult {
    void profile().loadOnboarding();
    return close('notReady');
  }

  /** Loads the questions. `previous` contains the user's answers, which are kept if the questions are the same. */
  async function load(previous?: PersonalitySubmission): Promise<RetakeResult | undefined> {
    const thisLoad = {};
    latestLoad = thisLoad;
    const isSameSession = sessionGuard();
    const isLatest = () => latestLoad === thisLoad && isSameSession();
    setState({ loading: true, assessment: undefined, error: undefined });
    try {
      const assessment = await personaApi.getProfilePersonalityAssessment();
      if (!isLatest()) return undefined;
      const { questions, scale, revision, questionnaire_version } = assessment;
      if (BigInt(profile().onboarding?.revision ?? 0) > BigInt(revision))
        throw new Error('Stale assessment snapshot');
      profile().applyPersonalitySnapshot(assessment);
      const isSame = previous?.expected_questionnaire_version === questionnaire_version;
      const values = isSame ? previous.values : questions.map(() => scale.default_value);
      setState({ assessment, values, loading: false });
      return undefined;
    } catch (error) {
      if (!isLatest()) return undefined;
      if (isNotReady(error)) return closeUnready();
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

  async function handleFailure(
    failure: unknown,
    submission: PersonalitySubmission,
  ): Promise<RetakeResult | undefined> {
    if (!isRejected(failure)) {
      setState({ unconfirmed: submission });
      return 'unknown';
    }
    setState({ unconfirmed: undefined });
    if (conflicts.has(errorCode(failure))) return (await load(submission)) ?? 'conflict';
    return isNotReady(failure) ? closeUnready() : 'saveFailed';
  }

  return {
    store,
    reload: () => load(),

    start(): Promise<RetakeResult | undefined> {
      setState({ ...closed, open: true });
      return load();
    },

    setValue(index: number, value: number): void {
      const { saving, unconfirmed, values } = getState();
      if (!saving && !unconfirmed) setState({ values: values.with(index, value) });
    },

    close(): void {
      const { saving, unconfirmed } = getState();
      if (saving) return;
      latestLoad = {};
      setState({ open: false });
      // The service may have saved the answers.
      if (unconfirmed) void profile().loadOnboarding();
    },

    async submit(): Promise<RetakeResult | undefined> {
      const { assessment, loading, saving, unconfirmed, values } = getState();
      if (!assessment || loading || saving) return undefined;
      const isSameSession = sessionGuard();
      const submission = unconfirmed ?? {
        values,
        expected_revision: assessment.revision,
        expected_questionnaire_version: assessment.questionnaire_version,
        idempotency_key: randomUuid(),
      };
      setState({ saving: true });
      try {
        await send(submission);
        return isSameSession() ? close('saved') : undefined;
      } catch (failure) {
        return isSameSession() ? await handleFailure(failure, submission) : undefined;
      } finally {
        setState({ saving: false });
      }
    },
  };
}
