import {
  type VoiceprintMutationJob,
  VoiceprintMutationJobSchema,
} from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { path } from '#transport/calls/apiCall.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';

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
