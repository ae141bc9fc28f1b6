import { createStore } from 'zustand';
import { randomUuid } from '#base/random.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { voiceprintApi } from '../api.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { voiceprintEnrollmentApi } from './api.ts';
import type { VoiceprintEnrollmentFlow } from './flow.ts';
import { createInputFor, storedFlowRecord, type VoiceprintFlowRecord } from './flowRecord.ts';

interface EnrollmentState {
  /** Undefined before the first sample, and after the user has cancelled the enrollment. */
  flow?: VoiceprintEnrollmentFlow;
  /** Set while the page checks whether there is an earlier enrollment to continue. */
  loading: boolean;
  busy: boolean;
  /** Error of the last request. */
  error?: unknown;
}

const accountChanged = () => new DOMException('Account changed', 'AbortError');

/** Whether the voiceprint from a completed enrollment still exists. */
async function hasVoiceprint({ result }: VoiceprintEnrollmentFlow): Promise<boolean> {
  const { status } = await voiceprintApi.getVoiceprint(result!.feature_id);
  return status !== 'deleted';
}

/**
 * Manages an enrollment at the service, from the first sample to the voiceprint. The enrollment's id is stored, so that
 * a page can continue after a reload.
 */
export function createEnrollmentFlow(kind: string, targetFeatureId: string) {
  const isSameSession = sessionGuard();
  const stored = storedFlowRecord(kind, targetFeatureId);
  const store = createStore<EnrollmentState>()(() => ({ loading: true, busy: false }));
  let record = stored.read();
  /**
   * Set when the page knows whether there is an earlier enrollment. Without this check, a new enrollment could be a
   * duplicate.
   */
  let isRecovered = false;

  function updateRecord(change: Partial<VoiceprintFlowRecord>): void {
    record = { ...record, ...change };
    if (isSameSession()) stored.write(record);
  }

  function forget(): undefined {
    record = {};
    stored.remove();
    store.setState({ flow: undefined });
  }

  /** Stores the enrollment from a response, unless a newer revision is already stored. */
  function storeFlow(next: VoiceprintEnrollmentFlow): VoiceprintEnrollmentFlow | undefined {
    if (!isSameSession()) throw accountChanged();
    const { flow } = store.getState();
    if (flow?.id === next.id && BigInt(flow.revision) > BigInt(next.revision)) return flow;
    if (next.state === 'cancelled') return forget();
    const hasFailed = next.registrationFailed && next.state === 'collecting';
    updateRecord({ id: next.id, commitKey: hasFailed ? undefined : record.commitKey });
    store.setState({ flow: next });
    return next;
  }

  async function read(): Promise<VoiceprintEnrollmentFlow | undefined> {
    if (record.id) return voiceprintEnrollmentApi.getVoiceprintEnrollment(record.id);
    const { createInput } = record;
    return createInput && voiceprintEnrollmentApi.createVoiceprintEnrollment(createInput);
  }

  /** Loads the enrollment. If the service no longer knows the enrollment, removes its stored id. */
  async function refresh(): Promise<VoiceprintEnrollmentFlow | undefined> {
    const wasKnown = store.getState().flow !== undefined;
    try {
      const next = await read();
      isRecovered = true;
      if (!next) return undefined;
      if (!wasKnown && next.state === 'completed' && !(await hasVoiceprint(next))) return forget();
      return storeFlow(next);
    } catch (failure) {
      if (!isNotFoundError(failure)) throw failure;
      isRecovered = true;
      return forget();
    }
  }

  /** Stores the error, unless another user has signed in. */
  function fail(error: unknown): void {
    if (isSameSession()) store.setState({ error });
  }

  const load = singleFlight(async (): Promise<void> => {
    try {
      await refresh();
      store.setState({ error: undefined });
    } catch (error) {
      fail(error);
    } finally {
      store.setState({ loading: false });
    }
  });
  let loaded = Promise.resolve();

  /** Runs only one request at a time, because every request needs the newest revision of the enrollment. */
  async function run<Result>(work: () => Promise<Result>): Promise<Result> {
    if (store.getState().busy) throw new Error('Enrollment operation in progress');
    store.setState({ busy: true });
    try {
      await loaded;
      if (!isSameSession()) throw accountChanged();
      store.setState({ error: undefined });
      return await work();
    } catch (error) {
      fail(error);
      throw error;
    } finally {
      store.setState({ busy: false });
    }
  }

  async function begin(sample: VoiceprintEnrollmentInput): Promise<VoiceprintEnrollmentFlow> {
    const { flow } = store.getState();
    if (flow && flow.state !== 'completed') return flow;
    if (flow) forget();
    const createInput = createInputFor(sample, targetFeatureId, record.createInput);
    updateRecord({ createInput });
    const begun = await voiceprintEnrollmentApi.createVoiceprintEnrollment(createInput);
    storeFlow(begun);
    return begun;
  }

  return {
    store,

    /** Loads the current state from the service. An error is stored, not thrown. */
    load: (): void => void (loaded = load()),

    /** Sends a sample to the service, which assesses its quality. */
    assess: (sample: VoiceprintEnrollmentInput, slot: number) =>
      run(async () => {
        if (!isRecovered) await refresh();
        const flow = await begin(sample);
        updateRecord({ commitKey: undefined });
        const key = sample.idempotency_key ?? randomUuid();
        return storeFlow(
          await voiceprintEnrollmentApi.assessVoiceprintEnrollment(flow, slot, sample, key),
        );
      }),

    /** Creates the voiceprint from the samples. */
    commit: () =>
      run(async () => {
        const { flow } = store.getState();
        if (!flow) throw new Error('No enrollment flow');
        if (flow.state !== 'collecting') return refresh();
        const commitKey = record.commitKey ?? randomUuid();
        updateRecord({ commitKey });
        try {
          return storeFlow(
            await voiceprintEnrollmentApi.commitVoiceprintEnrollment(flow, commitKey),
          );
        } catch (failure) {
          // The assessment of a sample may have expired, so load the current state.
          await refresh().catch(() => {});
          throw failure;
        }
      }),

    cancel: () =>
      run(async () => {
        const { flow } = store.getState();
        if (flow) storeFlow(await voiceprintEnrollmentApi.cancelVoiceprintEnrollment(flow));
      }),

    retry: () => run(refresh),

    /** Removes the stored id of a completed enrollment, so that the next enrollment starts from the beginning. */
    consumeCompleted(): void {
      if (store.getState().flow?.state === 'completed') stored.remove();
    },
  };
}
