import { service } from '../testService.ts';
import { beforeEach, expect, test } from 'vitest';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { create } from '#schema/runtime.ts';
import { VoiceprintMutationJobSchema } from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import { RefreshTokenResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { apiCall, checkedBody, path } from './apiCall.ts';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { errorCode, isRetryableError } from '#transport/failures/errors.ts';
import { resetSession } from '#transport/session/generation.ts';
import { requirePart } from './replyChecks.ts';
import { sharedGet } from './sharedGet.ts';
import { pollVoiceprintMutationJob } from '#features/speakers/voiceprintJobs.ts';

beforeEach(() => service.reset());

const calls = async () => (await service.requests()).map(({ call }) => call);

test('a call is described once: where it goes, what it says and what it must be answered', async () => {
  const body = { tokens: { access_token: 'a', someday: 1 } };
  await service.script('PUT /things/a%2Fb', { status: 200, body });
  await service.script('PUT /things/a%2Fb', { status: 200, body: {} });
  await service.script('PUT /things/a%2Fb', { status: 204 });
  const put = () =>
    apiCall('PUT', path`/things/${'a/b'}`, {
      body: { title: 'new' },
      query: { revision: 3 },
      reply: RefreshTokenResponseSchema,
      read: ({ tokens }) => requirePart(tokens, 'thing').accessToken,
    });
  expect(await put()).toBe('a');
  await expect(put()).rejects.toThrow('Invalid API response: thing is required');
  await expect(put()).rejects.toThrow('Invalid API response: empty body');
  const [request] = await service.requests();
  expect(request).toMatchObject({ body: { title: 'new' }, query: { revision: '3' } });
  expect(() => checkedBody(RefreshTokenResponseSchema, { tokns: {} })).toThrow(/tokns/);
});

test.each([{}, [], { tokens: 7 }])(
  'an answer that cannot be used is told like any failure of the service: %j',
  async (body) => {
    await service.script('GET /things', { status: 200, body });
    const read = apiCall('GET', '/things', {
      reply: RefreshTokenResponseSchema,
      read: ({ tokens }) => requirePart(tokens, 'thing'),
    });
    const failure = await read.catch((caught: unknown) => caught);
    const { message, diagnostics } = toErrorInfo(failure);
    expect(message).toBe('errors.api.server');
    expect(diagnostics).toMatch(/^trace_id: \w+/m);
    expect(isRetryableError(failure)).toBe(true);
  },
);

test('equal reads share one request, but never across sessions', async () => {
  await service.script('GET /auth/config', { delayMs: 100 }, 2);
  const first = sharedGet('/auth/config', { a: 1, b: 2 });
  const same = sharedGet('/auth/config', { b: 2, a: 1 });
  resetSession();
  const ofTheNextSession = sharedGet('/auth/config', { a: 1, b: 2 });
  expect(await same).toBe(await first);
  expect(await ofTheNextSession).not.toBe(await first);
  expect(await calls()).toHaveLength(2);
});

const job = (status: DurableJobStatus, error?: { code: string }) =>
  create(VoiceprintMutationJobSchema, { jobId: 'j 1', status, error });
const address = 'GET /voiceprint-mutation-jobs/j%201';

test('a job is read until its result is there', async () => {
  const completed = { jobId: 'j 1', status: 'DURABLE_JOB_STATUS_COMPLETED' };
  await service.script(address, { status: 200, body: completed });
  await service.script(address, { status: 200, body: { ...completed, deleteSample: {} } });
  const finished = await pollVoiceprintMutationJob(job(DurableJobStatus.QUEUED));
  expect(finished.result.case).toBe('deleteSample');
  expect(await calls()).toEqual([address, address]);

  await pollVoiceprintMutationJob(finished);
  expect(await calls()).toHaveLength(2);
});

test('a failed job fails with what the service says about it', async () => {
  const failed = job(DurableJobStatus.FAILED, { code: 'VOICE_TOO_SHORT' });
  const failure = await pollVoiceprintMutationJob(failed).catch((caught: Error) => caught);
  expect(failure).toMatchObject({ message: 'VOICE_TOO_SHORT' });
  expect(errorCode(failure)).toBe('VOICE_TOO_SHORT');
  await expect(pollVoiceprintMutationJob(job(DurableJobStatus.CANCELLED))).rejects.toThrow(
    'Durable agent job failed',
  );
});

test('who gives up on a job has it cancelled', async () => {
  const control = new AbortController();
  const result = pollVoiceprintMutationJob(job(DurableJobStatus.RUNNING), control.signal);
  control.abort(new Error('page closed'));
  await expect(result).rejects.toThrow('page closed');
  await expect.poll(calls).toEqual(['POST /voiceprint-mutation-jobs/j%201:cancel']);
});
