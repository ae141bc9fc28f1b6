import type { Message } from '@bufbuild/protobuf';
import type { GenMessage } from '@bufbuild/protobuf/codegenv2';
import { abortableDelay } from '#base/abortable.ts';
import { backoffDelay } from '#base/backoffDelay.ts';
import { retry } from '#base/retry.ts';
import type { ErrorDetail } from '#schema/common/v1/error_pb.ts';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { errorBodyOf } from '#transport/failures/errorDetail.ts';
import { isRefusal, ReportedFailure } from '#transport/failures/errors.ts';
import { apiClient } from './clients.ts';
import { invalidReply, lenientReadOptions, readResponse } from './replyChecks.ts';

export const durableJobPollInterval = 1000;
export const durableJobTimeout = 1_800_000;
/** After this time without a successful request, polling stops with an error. The job itself continues. */
const patienceMs = 60_000;
const longestPauseMs = 10_000;

/** The fields that all jobs of the service have. Their status enums use the same numbers. */
type DurableJob = Message & { jobId: string; status: number; error?: ErrorDetail };

interface JobPlan<Job> {
  type: GenMessage<Job & Message>;
  /** Returns the path from which the job is read. */
  path(jobId: string): string;
  /** Whether a completed job already has its result. Polling continues until this returns true. */
  hasResult?(job: Job): boolean;
  /** Stops the polling, but not the job. */
  signal?: AbortSignal;
}

/** Polls a job of the service until it has ended, and returns the completed job. Throws if requests keep failing. */
export async function pollDurableJob<Job extends DurableJob>(
  begun: Job,
  { type, path, hasResult = () => true, signal }: JobPlan<Job>,
): Promise<Job> {
  if (!begun.jobId) throw invalidReply('durable job id is required');
  const address = path(begun.jobId);
  const deadline = Date.now() + durableJobTimeout;
  const isUnderWay = (job: Job) =>
    job.status === DurableJobStatus.QUEUED ||
    job.status === DurableJobStatus.RUNNING ||
    (job.status === DurableJobStatus.COMPLETED && !hasResult(job));

  let job = begun;
  while (isUnderWay(job)) {
    if (Date.now() >= deadline) throw new Error('Durable agent job timed out');
    await abortableDelay(durableJobPollInterval, signal);
    const lookingSince = Date.now();
    const response = await retry(
      () => apiClient.get(address, { signal }),
      (failure, attempt) =>
        isRefusal(failure) || Date.now() - lookingSince >= patienceMs
          ? undefined
          : backoffDelay(attempt, durableJobPollInterval, longestPauseMs),
      signal,
    );
    job = readResponse(response, (json) => fromJson(type, json, lenientReadOptions) as Job);
  }
  if (job.status === DurableJobStatus.COMPLETED) return job;
  if (job.status !== DurableJobStatus.FAILED && job.status !== DurableJobStatus.CANCELLED)
    throw invalidReply('durable job status is required');
  const { error } = job;
  throw new ReportedFailure(
    error?.message || error?.code || 'Durable agent job failed',
    error && errorBodyOf(error),
  );
}
