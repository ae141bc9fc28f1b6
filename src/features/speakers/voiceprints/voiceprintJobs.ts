import {
  StartVoiceprintMutationJobResponseSchema,
  type VoiceprintMutationJob,
  VoiceprintMutationJobSchema,
} from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { apiCall, path } from '#transport/calls/apiCall.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';

const addressOf = (jobId: string): string => path`/voiceprint-mutation-jobs/${jobId}`;

/** Follows a change of voiceprints until its result is there. It goes on when nobody follows it any more. */
export const followVoiceprintMutationJob = (
  job: VoiceprintMutationJob,
  signal?: AbortSignal,
  hasResult = ({ result }: VoiceprintMutationJob): boolean => result.case !== undefined,
): Promise<VoiceprintMutationJob> =>
  pollDurableJob(job, { type: VoiceprintMutationJobSchema, path: addressOf, hasResult, signal });

/** Follows a change, which is cancelled when the caller gives it up. */
export async function pollVoiceprintMutationJob(
  job: VoiceprintMutationJob,
  signal?: AbortSignal,
): Promise<VoiceprintMutationJob> {
  try {
    return await followVoiceprintMutationJob(job, signal);
  } catch (failure) {
    if (signal?.aborted && job.jobId)
      apiClient.post(`${addressOf(job.jobId)}:cancel`, {}).catch(() => {});
    throw failure;
  }
}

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
