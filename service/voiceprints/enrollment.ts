/*
 * Runs an enrollment from its creation to a finished voiceprint. Its state goes from collecting
 * through committing to completed, or to cancelled. While it is collecting, each slot holds one
 * recorded sample, kept in a collection beside the enrollment until the voiceprint takes it over.
 * No work runs in the background: slots and registration move on only when the client asks for the
 * enrollment. Each stored change raises the revision, and requests that change samples or state
 * must name the current one.
 */
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  AssessVoiceprintEnrollmentSlotRequestSchema,
  CancelVoiceprintEnrollmentFlowRequestSchema,
  CommitVoiceprintEnrollmentFlowRequestSchema,
  CreateVoiceprintEnrollmentFlowRequestSchema,
  type VoiceprintEnrollmentFlow,
  VoiceprintEnrollmentFlowSchema,
  type VoiceprintEnrollmentSlot,
  VoiceprintEnrollmentSlotSchema,
} from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import { VoiceprintMutationJobSchema } from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { VoiceprintSampleSchema } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { expectRevision } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { assessSample } from './assess.ts';
import { enrol, newVoiceprint } from './enrol.ts';
import { forgetSample, takeSample } from './samples.ts';

const { QUEUED, RUNNING, COMPLETED } = DurableJobStatus;

/**
 * A job is RUNNING for one step and then COMPLETED, where it stays. A queued job is therefore
 * completed at the second step.
 */
const nextStatus = (status: DurableJobStatus) => (status === QUEUED ? RUNNING : COMPLETED);

/** Returns the slot, but without its assessment if the assessment has expired. */
const withoutExpired = (slot: VoiceprintEnrollmentSlot): VoiceprintEnrollmentSlot =>
  slot.assessment && timestampMs(slot.assessment.expiresAt!) <= Date.now()
    ? { ...slot, assessment: undefined }
    : slot;

const isCollecting = (flow: VoiceprintEnrollmentFlow) => flow.state === 'collecting';

export const enrollmentFlowsOf = (state: State) =>
  new Collection(state, 'voiceprint_enrollment', VoiceprintEnrollmentFlowSchema);

/**
 * Handles enrollments, in which a voiceprint is made from several assessed samples. Each time the client requests an
 * enrollment, its work advances by a step.
 */
export const enrollment: Controller = (context) => {
  const { state, collections } = context;
  const flows = enrollmentFlowsOf(state);
  /** Recorded samples, by enrollment id and number of the slot. */
  const samples = new Collection(state, 'voiceprint_enrollment_sample', VoiceprintSampleSchema);

  // Stores each change under the next revision, so the client must send the revision from the
  // latest reply. A new enrollment starts at 0n and is first stored as 1n. Steps made by a GET
  // count too: if it advances a slot, the revision the client held before is out of date.
  function put(uid: number, flow: VoiceprintEnrollmentFlow) {
    const changed = { ...flow, revision: flow.revision + 1n, updatedAt: timestampNow() };
    return reply(VoiceprintEnrollmentFlowSchema, flows.put(uid, flow.flowId, changed));
  }

  /** Returns the enrollment. Throws if it has changed since the client read it, or takes no more samples. */
  function getUnchanged(
    { uid, params }: ApiRequest,
    expectedRevision: bigint,
    isChangeable = isCollecting,
  ) {
    const flow = flows.get(uid, params.flow!);
    // The revision is checked before the state, so a client with an old copy learns of the
    // conflict first, and the 412 below is left for clients that are up to date.
    expectRevision(flow, expectedRevision, 'VOICEPRINT_ENROLLMENT_CONFLICT');
    if (isChangeable(flow)) return flow;
    throw new HttpError(
      412,
      'VOICEPRINT_ENROLLMENT_CLOSED',
      'The enrollment no longer accepts samples',
    );
  }

  function add(call: ApiRequest) {
    const request = read(CreateVoiceprintEnrollmentFlowRequestSchema, call);
    const { targetFeatureId, displayName, subject, linkRelationId } = request;
    // The result isn't needed. Getting the target here makes a failure show before an enrollment
    // is stored, and not only at the last step of the registration.
    if (targetFeatureId) collections.voiceprints.get(call.uid, targetFeatureId);
    const flowId = `enrollment-${state.nextId('voiceprint_enrollment')}`;
    const fields = { targetFeatureId, displayName, subject, linkRelationId };
    return put(
      call.uid,
      create(VoiceprintEnrollmentFlowSchema, { ...fields, flowId, state: 'collecting' }),
    );
  }

  /** Deletes the sample of a slot, because the user has recorded it again or cancelled the enrollment. */
  function forgetSlot(uid: number, { flowId }: VoiceprintEnrollmentFlow, slot: number) {
    const id = `${flowId}/${slot}`;
    const sample = samples.find(uid, id);
    // The sound is deleted through the sample's own id, so this must happen while the slot's entry
    // can still be read. A slot without a sample is left as it is.
    if (sample) forgetSample(context, uid, sample.sampleId);
    samples.delete(uid, id);
  }

  async function takeSlot(call: ApiRequest) {
    const { uid } = call;
    const request = read(AssessVoiceprintEnrollmentSlotRequestSchema, call);
    // The path gives the slot as text, but slots are compared and sorted as numbers below.
    const number = Number(call.params.slot);
    const flow = getUnchanged(call, request.expectedRevision);
    // Other requests can run during this wait, so what was checked before it may no longer hold
    // afterwards.
    const sample = await takeSample(context, call, request.source, request.sampleLabel);
    try {
      // Another device may have cancelled the enrollment while the sample was being stored.
      getUnchanged(call, request.expectedRevision);
    } catch (failure) {
      // The new sample belongs to no slot yet, so nothing else would delete its sound later.
      forgetSample(context, uid, sample.sampleId);
      throw failure;
    }
    // The earlier sample of the slot goes only now, when the new one is stored and the enrollment
    // is known to be unchanged. A failure before this point leaves the earlier sample in place.
    // There is no further wait up to the put, so no other request can come between.
    forgetSlot(uid, flow, number);
    samples.put(uid, `${flow.flowId}/${number}`, sample);
    const slot = create(VoiceprintEnrollmentSlotSchema, {
      slot: number,
      status: QUEUED,
      assessment: assessSample(context, uid, flow, request),
    });
    // A slot that is recorded again replaces its old entry and starts over as QUEUED. With slots 1
    // and 3 present, recording slot 2 gives 1, 2, 3.
    const others = flow.slots.filter((each) => each.slot !== number);
    const slots = [...others, slot].sort((one, other) => one.slot - other.slot);
    return put(uid, { ...flow, slots });
  }

  function commit(call: ApiRequest) {
    const request = read(CommitVoiceprintEnrollmentFlowRequestSchema, call);
    const flow = getUnchanged(call, request.expectedRevision);
    const confirmed = new Set(request.confirmations.map(({ assessmentId }) => assessmentId));
    // Each slot needs an assessment that is still valid and that the client has confirmed by its
    // id. An expired assessment counts as missing even if its id is among the confirmations, and
    // the slot must then be assessed again.
    const isReady = flow.slots
      .map(withoutExpired)
      .every(({ assessment }) => assessment && confirmed.has(assessment.assessmentId));
    if (!isReady)
      throw new HttpError(412, 'VOICEPRINT_ENROLLMENT_UNCONFIRMED', 'A sample is not confirmed');
    const registrationJob = create(VoiceprintMutationJobSchema, {
      jobId: `${flow.flowId}-registration`,
      status: QUEUED,
    });
    // Leaving the collecting state closes the enrollment to further samples and to a second
    // commit. The voiceprint doesn't exist yet: the first GET after this sets the job to RUNNING,
    // and the second creates the voiceprint.
    return put(call.uid, { ...flow, state: 'committing', registrationJob });
  }

  /** Advances the registration by a step. The last step creates the voiceprint. */
  function advanceRegistration(
    uid: number,
    flow: VoiceprintEnrollmentFlow,
  ): VoiceprintEnrollmentFlow {
    const job = flow.registrationJob!;
    const status = nextStatus(job.status);
    if (status !== COMPLETED) return { ...flow, registrationJob: { ...job, status } };
    const { targetFeatureId } = flow;
    // The target is read at this last step and not at the commit, so samples it has gained in the
    // meantime are kept.
    const voiceprint = targetFeatureId
      ? collections.voiceprints.get(uid, targetFeatureId)
      : newVoiceprint(context, flow);
    const recordedSamples = flow.slots.map(({ slot }) =>
      samples.get(uid, `${flow.flowId}/${slot}`),
    );
    const value = enrol(context, uid, voiceprint, recordedSamples);
    // Only the entries of the slots are removed. Calling forgetSample here would delete sound that
    // the voiceprint now refers to.
    for (const { slot } of flow.slots) samples.delete(uid, `${flow.flowId}/${slot}`);
    const registrationJob = { ...job, status, result: { case: 'register' as const, value } };
    return { ...flow, state: 'completed', registrationJob };
  }

  const advanceSlot = (slot: VoiceprintEnrollmentSlot): VoiceprintEnrollmentSlot => ({
    ...slot,
    status: nextStatus(slot.status),
  });

  /** Returns an enrollment after advancing its work by a step. */
  function advance({ uid, params }: ApiRequest) {
    const flow = flows.get(uid, params.flow!);
    if (flow.state === 'committing') return put(uid, advanceRegistration(uid, flow));
    const isAssessing = flow.slots.some(({ status }) => status !== COMPLETED);
    // All slots advance together, each from its own status. If slot 1 is RUNNING and slot 2 is
    // QUEUED, one request makes them COMPLETED and RUNNING, and the next completes slot 2.
    if (isAssessing) return put(uid, { ...flow, slots: flow.slots.map(advanceSlot) });
    const slots = flow.slots.map(withoutExpired);
    // Nothing is stored here, so the revision stays the same once the work is done. Expired
    // assessments are left out of the reply but remain in the stored enrollment.
    return reply(VoiceprintEnrollmentFlowSchema, { ...flow, slots });
  }

  function cancel(call: ApiRequest) {
    const request = read(CancelVoiceprintEnrollmentFlowRequestSchema, call);
    // This replaces the usual condition, so an enrollment can still be cancelled while it is
    // committing. Once it is completed, its samples belong to a voiceprint and must not be
    // deleted.
    const flow = getUnchanged(call, request.expectedRevision, ({ state }) => state !== 'completed');
    // The deletion of the samples and the change of state belong together: an enrollment that
    // still seemed open would refer to samples that are gone.
    return state.transact(() => {
      for (const { slot } of flow.slots) forgetSlot(call.uid, flow, slot);
      return put(call.uid, { ...flow, displayName: '', state: 'cancelled' });
    });
  }

  return {
    calls: [
      ['POST', '/voiceprint-enrollment-flows', 'user', add],
      ['GET', '/voiceprint-enrollment-flows/{flow}', 'user', advance],
      ['POST', '/voiceprint-enrollment-flows/{flow}/slots/{slot}:assess', 'user', takeSlot],
      ['POST', '/voiceprint-enrollment-flows/{flow}:commit', 'user', commit],
      ['POST', '/voiceprint-enrollment-flows/{flow}:cancel', 'user', cancel],
    ],
  };
};
