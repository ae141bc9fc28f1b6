/*
 * Each changing request does its whole work before the response is sent. A handler reads the
 * voiceprints it needs, checks the request, writes the change, and last of all passes the result
 * to `replyWithJob`, so a request that throws leaves no job behind. The response has only the id
 * of the job, and `get` later returns the stored job with its result. `remove` and `merge` share
 * `deleteVoiceprint`, which also deletes older jobs that name the voiceprint, so it has to run
 * before the new job is stored.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  DeleteVoiceprintResultSchema,
  MergeVoiceprintsRequestSchema,
  StartVoiceprintMutationJobResponseSchema,
  type VoiceprintMutationJob,
  VoiceprintMutationJobKind,
  VoiceprintMutationJobSchema,
  VoiceprintMergeResultSchema,
} from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { RegisterVoiceprintRequestSchema } from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import {
  type Voiceprint,
  VoiceprintResponseSchema,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { expectRevision } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { correctionsOf } from './corrections.ts';
import { enrol, newVoiceprint, withSamples } from './enrol.ts';
import { enrollmentFlowsOf } from './enrollment.ts';
import { reconcileHistory } from './histories.ts';
import { forgetSample, takeSample } from './samples.ts';

/**
 * Handles requests to change voiceprints. The response contains a job, by whose id the client then requests the result.
 */
export const changes: Controller = (context) => {
  const { state, collections, api } = context;
  const { voiceprints } = collections;
  const jobs = new Collection(state, 'voiceprint_mutation_job', VoiceprintMutationJobSchema);

  /**
   * Stores a completed job. The response still says `RUNNING`, because clients read the result only when they request
   * the job again.
   */
  function replyWithJob(
    uid: number,
    kind: VoiceprintMutationJobKind,
    result: VoiceprintMutationJob['result'],
  ) {
    const jobId = `voiceprint-job-${state.nextId('voiceprint_mutation_job')}`;
    const fields = { jobId, kind, createdAt: timestampNow() };
    const status = DurableJobStatus.COMPLETED;
    // Only the stored copy contains the result and the status `COMPLETED`. The response is built
    // from the same `fields` without them.
    jobs.put(uid, jobId, create(VoiceprintMutationJobSchema, { ...fields, status, result }));
    const job = { ...fields, status: DurableJobStatus.RUNNING };
    return reply(StartVoiceprintMutationJobResponseSchema, { job });
  }

  // Serves the cancel route too, so cancelling changes nothing and returns the job as it is
  // stored.
  const get = ({ uid, params }: ApiRequest) =>
    reply(VoiceprintMutationJobSchema, jobs.get(uid, params.id!));

  async function register(call: ApiRequest) {
    const { uid } = call;
    const request = read(RegisterVoiceprintRequestSchema, call);
    const { mergeIntoFeatureId } = request;
    const sample = await takeSample(context, call, request.source, request.sampleLabel);
    // The voiceprint is looked up after the `await`. If it were read earlier, a change made while
    // the sample was being taken would be overwritten by the older copy. Without
    // `mergeIntoFeatureId`, the sample starts a new voiceprint.
    const voiceprint = mergeIntoFeatureId
      ? voiceprints.get(uid, mergeIntoFeatureId)
      : newVoiceprint(context, request);
    const value = enrol(context, uid, voiceprint, [sample]);
    return replyWithJob(uid, VoiceprintMutationJobKind.REGISTER, { case: 'register', value });
  }

  function removeSample({ uid, params }: ApiRequest) {
    const voiceprint = voiceprints.get(uid, params.id!);
    const remainingSamples = voiceprint.samples.filter(
      ({ sampleId }) => sampleId !== params.sample,
    );
    // Equal lengths mean that no sample had this id. With three samples, an unknown id leaves
    // three and throws, while a known one leaves two. The check comes before `forgetSample`, so a
    // sample that isn't part of this voiceprint is not touched.
    if (remainingSamples.length === voiceprint.samples.length)
      throw new HttpError(404, 'VOICEPRINT_SAMPLE_NOT_FOUND', 'There is no such sample');
    forgetSample(context, uid, params.sample!);
    // Removing the last sample is allowed. The voiceprint then stays, with an empty list.
    const changed = voiceprints.put(uid, params.id!, withSamples(voiceprint, remainingSamples));
    const value = create(VoiceprintResponseSchema, { voiceprint: changed });
    return replyWithJob(uid, VoiceprintMutationJobKind.DELETE_SAMPLE, {
      case: 'deleteSample',
      value,
    });
  }

  /** Deletes a voiceprint, and everything else that contains its name: jobs, corrections and enrollments. */
  function deleteVoiceprint(uid: number, id: string) {
    voiceprints.delete(uid, id);
    // Results of earlier jobs can contain the whole voiceprint, so they would keep its name
    // readable after the deletion.
    for (const { jobId } of jobs.naming(uid, id)) jobs.delete(uid, jobId);
    // This collection and the one for the enrollments are opened on the same `state` that their
    // own controllers use, so the deletions reach the records stored there.
    const corrections = correctionsOf(state);
    for (const { correctionId } of corrections.naming(uid, id))
      corrections.delete(uid, correctionId);
    const flows = enrollmentFlowsOf(state);
    for (const { flowId } of flows.naming(uid, id)) flows.delete(uid, flowId);
  }

  function remove({ uid, params }: ApiRequest) {
    // The samples are read before the deletion, because their ids are found only in the
    // voiceprint.
    const { featureId, samples } = voiceprints.get(uid, params.id!);
    // A reply kept from before could still contain the voiceprint. Clearing takes no user or id,
    // so it isn't limited to replies about this one.
    api.recentReplies.clear();
    // The samples and the records that name the voiceprint are deleted in one transaction, so that
    // they go together.
    state.transact(() => {
      for (const { sampleId } of samples) forgetSample(context, uid, sampleId);
      deleteVoiceprint(uid, featureId);
    });
    const value = create(DeleteVoiceprintResultSchema);
    return replyWithJob(uid, VoiceprintMutationJobKind.DELETE_FEATURE, {
      case: 'deleteFeature',
      value,
    });
  }

  function merge(call: ApiRequest) {
    const { uid } = call;
    const request = read(MergeVoiceprintsRequestSchema, call);
    // With equal ids, the code below would list each sample twice, store the result, and then
    // delete it as the source.
    if (request.sourceFeatureId === request.targetFeatureId)
      throw new HttpError(400, 'INVALID_ARGUMENT', 'A voiceprint cannot be merged into itself');
    const source = voiceprints.get(uid, request.sourceFeatureId);
    const target = voiceprints.get(uid, request.targetFeatureId);
    // `expectRevision` reads a field called `revision`, so the content revision is passed under
    // that name. A voiceprint without one counts as revision 0.
    const expectUnchanged = ({ contentRevision: revision = 0n }: Voiceprint, expected: bigint) =>
      expectRevision({ revision }, expected, 'VOICEPRINT_REVISION_CONFLICT');
    // Both revisions are checked before the first write, so a conflict in either voiceprint leaves
    // both as they were.
    expectUnchanged(source, request.expectedSourceContentRevision);
    expectUnchanged(target, request.expectedTargetContentRevision);
    // The relation of the target wins. That of the source is used only if the target has none.
    const linkedRelationId = target.linkedRelationId || source.linkedRelationId;
    // The name and the subject stay those of the target, and its samples come first. Two samples
    // of the target and three of the source give five.
    const merged = withSamples({ ...target, linkedRelationId }, [
      ...target.samples,
      ...source.samples,
    ]);
    voiceprints.put(uid, merged.featureId, merged);
    // The samples themselves are not forgotten here, unlike in `remove`, because the target now
    // uses them. This must stay before `replyWithJob`: the new result contains the id of the
    // source, so in the reverse order the new job would be deleted as well.
    deleteVoiceprint(uid, source.featureId);
    const value = create(VoiceprintMergeResultSchema, {
      voiceprint: merged,
      sourceFeatureId: source.featureId,
      historyReconciliation: reconcileHistory(context, uid, merged),
    });
    return replyWithJob(uid, VoiceprintMutationJobKind.MERGE, { case: 'merge', value });
  }

  return {
    calls: [
      ['POST', '/voiceprint-registration-jobs', 'user', register],
      ['POST', '/voiceprint-merge-jobs', 'user', merge],
      ['POST', '/voiceprints/{id}/deletion-jobs', 'user', remove],
      ['POST', '/voiceprints/{id}/samples/{sample}/deletion-jobs', 'user', removeSample],
      ['GET', '/voiceprint-mutation-jobs/{id}', 'user', get],
      // A job can't be cancelled, because it is completed as soon as it starts.
      ['POST', '/voiceprint-mutation-jobs/{id}:cancel', 'user', get],
    ],
  };
};
