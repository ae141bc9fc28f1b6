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
  /** Absent before the first sample, and after the user has cancelled. */
  flow?: VoiceprintEnrollmentFlow;
  /** It is being found out whether an earlier page has begun the flow. */
  loading: boolean;
  busy: boolean;
  /** Why the last call failed. */
  error?: unknown;
}

const accountChanged = () => new DOMException('Account changed', 'AbortError');

/** Whether what a flow has brought forth is still there. */
async function hasVoiceprint({ result }: VoiceprintEnrollmentFlow): Promise<boolean> {
  const { status } = await voiceprintApi.getVoiceprint(result!.feature_id);
  return status !== 'deleted';
}

/** Follows one flow at the service, from the first sample to the voiceprint. A reload of the page finds it again. */
export function createEnrollmentFlow(kind: string, targetFeatureId: string) {
  const isSameSession = sessionGuard();
  const stored = storedFlowRecord(kind, targetFeatureId);
  const store = createStore<EnrollmentState>()(() => ({ loading: true, busy: false }));
  let record = stored.read();
  /** Until then nobody knows whether a new flow would be a second one. */
  let isRecovered = false;

  function note(change: Partial<VoiceprintFlowRecord>): void {
    record = { ...record, ...change };
    if (isSameSession()) stored.write(record);
  }

  function forget(): undefined {
    record = {};
    stored.remove();
    store.setState({ flow: undefined });
  }

  /** Takes over what the service answers, unless a newer answer has overtaken it. */
  function take(next: VoiceprintEnrollmentFlow): VoiceprintEnrollmentFlow | undefined {
    if (!isSameSession()) throw accountChanged();
    const { flow } = store.getState();
    if (flow?.id === next.id && BigInt(flow.revision) > BigInt(next.revision)) return flow;
    if (next.state === 'cancelled') return forget();
    const hasFailed = next.registrationFailed && next.state === 'collecting';
    note({ id: next.id, commitKey: hasFailed ? undefined : record.commitKey });
    store.setState({ flow: next });
    return next;
  }

  async function read(): Promise<VoiceprintEnrollmentFlow | undefined> {
    if (record.id) return voiceprintEnrollmentApi.getVoiceprintEnrollment(record.id);
    const { createInput } = record;
    return createInput && voiceprintEnrollmentApi.createVoiceprintEnrollment(createInput);
  }

  /** What the service no longer knows would otherwise stand in the way until the user signs out. */
  async function refresh(): Promise<VoiceprintEnrollmentFlow | undefined> {
    const wasKnown = store.getState().flow !== undefined;
    try {
      const next = await read();
      isRecovered = true;
      if (!next) return undefined;
      if (!wasKnown && next.state === 'completed' && !(await hasVoiceprint(next))) return forget();
      return take(next);
    } catch (failure) {
      if (!isNotFoundError(failure)) throw failure;
      isRecovered = true;
      return forget();
    }
  }

  /** The next user has nothing to do with it. */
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

  /** One at a time, and each against the newest revision. */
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
    note({ createInput });
    const begun = await voiceprintEnrollmentApi.createVoiceprintEnrollment(createInput);
    take(begun);
    return begun;
  }

  return {
    store,

    /** Looks how far the service has come. A failure is found in the store. */
    load: (): void => void (loaded = load()),

    /** Has a sample assessed. */
    assess: (sample: VoiceprintEnrollmentInput, slot: number) =>
      run(async () => {
        if (!isRecovered) await refresh();
        const flow = await begin(sample);
        note({ commitKey: undefined });
        const key = sample.idempotency_key ?? randomUuid();
        return take(
          await voiceprintEnrollmentApi.assessVoiceprintEnrollment(flow, slot, sample, key),
        );
      }),

    /** Makes the voiceprint of the samples. */
    commit: () =>
      run(async () => {
        const { flow } = store.getState();
        if (!flow) throw new Error('No enrollment flow');
        if (flow.state !== 'collecting') return refresh();
        const commitKey = record.commitKey ?? randomUuid();
        note({ commitKey });
        try {
          return take(await voiceprintEnrollmentApi.commitVoiceprintEnrollment(flow, commitKey));
        } catch (failure) {
          // A sample may no longer hold: the service knows which.
          await refresh().catch(() => {});
          throw failure;
        }
      }),

    cancel: () =>
      run(async () => {
        const { flow } = store.getState();
        if (flow) take(await voiceprintEnrollmentApi.cancelVoiceprintEnrollment(flow));
      }),

    retry: () => run(refresh),

    /** The voiceprint is there: the next enrollment is another one. */
    consumeCompleted(): void {
      if (store.getState().flow?.state === 'completed') stored.remove();
    },
  };
}
