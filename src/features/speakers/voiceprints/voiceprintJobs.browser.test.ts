/*
 * Checks how polling a voiceprint job ends: with a result, with an error from the service, or with
 * a cancellation by the caller. Scripted replies stand for the service, and the recorded calls
 * show which requests were really sent.
 */
import { beforeEach, expect, test } from 'vitest';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { create } from '#schema/runtime.ts';
import { VoiceprintMutationJobSchema } from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { service } from '#base/testing/service.ts';
import { pollVoiceprintMutationJob } from './voiceprintJobs.ts';

beforeEach(() => service.reset());

const calls = async () => (await service.requests()).map(({ call }) => call);

const job = (status: DurableJobStatus, error?: { code: string }) =>
  create(VoiceprintMutationJobSchema, { jobId: 'j 1', status, error });
/**
 * The job id contains a space to show that it is encoded in the path.
 */
const address = 'GET /voiceprint-mutation-jobs/j%201';

test("polls a job until there is a result, even after a failed request, but stops if the job doesn't exist", async () => {
  // Completed, but without a result, so polling has to go on until the third reply adds
  // `deleteSample`.
  const completed = { jobId: 'j 1', status: 'DURABLE_JOB_STATUS_COMPLETED' };
  await service.script(address, { status: 503 });
  await service.script(address, { status: 200, body: completed });
  await service.script(address, { status: 200, body: { ...completed, deleteSample: {} } });
  const finished = await pollVoiceprintMutationJob(job(DurableJobStatus.QUEUED));
  expect(finished.result.case).toBe('deleteSample');
  // This job already has its result, so the list of calls below stays at three.
  await pollVoiceprintMutationJob(finished);
  expect(await calls()).toEqual([address, address, address]);

  // Unlike the 503 above, a 404 ends the polling at once.
  await service.script(address, { status: 404 });
  await expect(pollVoiceprintMutationJob(job(DurableJobStatus.QUEUED))).rejects.toThrow('404');
});

test("throws the service's error if a job has failed", async () => {
  const failed = job(DurableJobStatus.FAILED, { code: 'VOICE_TOO_SHORT' });
  const failure = await pollVoiceprintMutationJob(failed).catch((caught: Error) => caught);
  expect(failure).toMatchObject({ message: 'VOICE_TOO_SHORT' });
  expect(errorCode(failure)).toBe('VOICE_TOO_SHORT');
  // Without an error from the service, a general message is used.
  await expect(pollVoiceprintMutationJob(job(DurableJobStatus.CANCELLED))).rejects.toThrow(
    'Durable agent job failed',
  );
});

test('cancels the job if the caller aborts', async () => {
  const control = new AbortController();
  const result = pollVoiceprintMutationJob(job(DurableJobStatus.RUNNING), control.signal);
  control.abort(new Error('page closed'));
  await expect(result).rejects.toThrow('page closed');
  // The abort reaches the caller first. The cancel request is sent without being awaited, so the
  // test has to poll for it.
  await expect.poll(calls).toEqual(['POST /voiceprint-mutation-jobs/j%201:cancel']);
});
