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

/**
 * Polls a job that changes voiceprints until there is a result. If the caller aborts, the job continues at the service.
 */
export const followVoiceprintMutationJob = (
  job: VoiceprintMutationJob,
  signal?: AbortSignal,
  hasResult = ({ result }: VoiceprintMutationJob): boolean => result.case !== undefined,
): Promise<VoiceprintMutationJob> =>
  pollDurableJob(job, { type: VoiceprintMutationJobSchema, path: addressOf, hasResult, signal });

/** Polls a job that changes voiceprints until there is a result. If the caller aborts, the job is cancelled. */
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

/** Starts a job that changes voiceprints, and returns its result. If the caller aborts, the job is cancelled. */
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
