import {
  StartVoiceprintMutationJobResponseSchema,
  type VoiceprintMutationJob,
  VoiceprintMutationJobSchema,
} from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';

/** Follows a change of voiceprints until its result is there. */
export const pollVoiceprintMutationJob = (
  job: VoiceprintMutationJob,
  signal?: AbortSignal,
): Promise<VoiceprintMutationJob> =>
  pollDurableJob(job, {
    type: VoiceprintMutationJobSchema,
    path: (id) => path`/voiceprint-mutation-jobs/${id}`,
    hasResult: ({ result }) => result.case !== undefined,
    signal,
  });

/** Has voiceprints changed, which the service does in a while. A signal that stops the waiting stops the change too. */
export async function changeVoiceprints(
  address: string,
  body: unknown,
  signal?: AbortSignal,
): Promise<VoiceprintMutationJob['result']> {
  const begun = await apiCall('POST', address, {
    body,
    signal,
    reply: StartVoiceprintMutationJobResponseSchema,
    read: ({ job }) => requirePart(job, 'voiceprint mutation job'),
  });
  return (await pollVoiceprintMutationJob(begun, signal)).result;
}
