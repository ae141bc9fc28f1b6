/*
 * Tests how `createEnrollmentFlow` remembers an enrollment across page loads: when it continues
 * one, when it starts afresh, and which key it sends. Each call to `open` stands for a new page,
 * so whatever the second page knows must have been kept outside the first page's object. The tests
 * read results from the store and, where it matters, from the requests that the service has
 * received.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { voiceprintApi } from '../api.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import { createEnrollmentFlow } from './enrollmentFlow.ts';
import { isFlowReadyToCommit } from './slots.ts';

const sample: VoiceprintEnrollmentInput = {
  source_kind: 'moment',
  moment_id: 1,
  speaker_id: 'speaker-1',
  display_name: 'Agnes',
  subject: 'self',
};

/** Loads the enrollment like a newly opened page. */
async function open() {
  const flow = createEnrollmentFlow('recording', '');
  flow.load();
  // `load` isn't awaited, so the store shows when loading has ended.
  await expect.poll(() => flow.store.getState().loading).toBe(false);
  return flow;
}
/**
 * The exact comparison leaves out assessments and commits, whose paths are longer.
 */
const created = async () =>
  (await service.requests()).filter(({ call }) => call === 'POST /voiceprint-enrollment-flows');

beforeEach(async () => {
  // A new session doesn't see earlier enrollments, so no test continues the enrollment of another
  // test.
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
});

test('continues an enrollment after a reload, but not in a new session', async () => {
  const before = await open();
  // No enrollment exists yet, so this call also creates one.
  const begun = await before.assess(sample, 1);
  const after = await open();
  expect(after.store.getState().flow).toMatchObject({ id: begun!.id, slots: [{ slot: 1 }] });

  resetSession();
  storeTokens(await service.signIn());
  expect((await open()).store.getState().flow).toBeUndefined();
});

test('starts a new enrollment for the next person if the enrollment of another person was interrupted', async () => {
  const before = await open();
  // The subject makes the difference: the test above uses "self", and there the enrollment is
  // continued.
  await before.assess({ ...sample, subject: 'other' }, 1);
  const after = await open();
  expect(after.store.getState().flow).toBeUndefined();
  const next = await after.assess({ ...sample, display_name: 'Bo', subject: 'other' }, 1);
  expect(next).toMatchObject({ displayName: 'Bo', slots: [{ slot: 1 }] });
});

test('repeats a failed start with the same key, but uses a new key for another voice', async () => {
  // Only the first two attempts fail, so the third one, with the other name, succeeds.
  await service.script('POST /voiceprint-enrollment-flows', { status: 503 }, 2);
  const flow = await open();
  await expect(flow.assess(sample, 1)).rejects.toThrow();
  await expect(flow.assess(sample, 1)).rejects.toThrow();
  await flow.assess({ ...sample, display_name: 'Bo' }, 1);
  expect(flow.store.getState().flow?.displayName).toBe('Bo');
  // The service also records requests that it answers with an error, so there are three keys: two
  // from the failures and one from the success.
  const keys = (await created()).map(({ body }) => (body as { idempotency: object }).idempotency);
  expect(keys[0]).toEqual(keys[1]);
  expect(keys[1]).not.toEqual(keys[2]);
});

test('adds a sample to the earlier enrollment even if the page failed to load that enrollment at first', async () => {
  const before = await open();
  const begun = await before.assess(sample, 1);
  // Unlike the 404 in the next test, a 400 doesn't prove that the enrollment is gone, so the page
  // must report an error and keep the record.
  await service.script('GET /voiceprint-enrollment-flows/*', { status: 400 });
  const after = await open();
  expect(after.store.getState().error).toBeDefined();
  // The same id shows that no second enrollment was started.
  expect(await after.assess(sample, 2)).toMatchObject({ id: begun!.id });
});

test("starts a new enrollment if the service doesn't know the earlier enrollment any more", async () => {
  const before = await open();
  await before.assess(sample, 1);
  await service.script('GET /voiceprint-enrollment-flows/*', { status: 404 });
  const after = await open();
  // A 404 counts as having no enrollment, not as an error.
  expect(after.store.getState()).toMatchObject({ flow: undefined, error: undefined });
  await after.assess(sample, 1);
  expect(await created()).toHaveLength(2);
});

test('finds a completed enrollment again, unless its voiceprint was deleted', async () => {
  const flow = await open();
  // Starts another load but returns what the store holds at that moment, which may be older. That
  // is why the callers below poll.
  const state = () => {
    flow.load();
    return flow.store.getState().flow;
  };
  // One after the other, so that each assessment builds on the enrollment that the previous one
  // left behind.
  for (const slot of [1, 2, 3]) await flow.assess(sample, slot);
  await expect.poll(() => isFlowReadyToCommit(state()!)).toBe(true);
  await flow.commit();
  await expect.poll(() => state()!.state).toBe('completed');
  const { id, result } = state()!;
  expect((await open()).store.getState().flow?.id).toBe(id);
  await voiceprintApi.deleteVoiceprint(result!.feature_id);
  // The enrollment itself was completed, but without its voiceprint it must not be offered again.
  expect((await open()).store.getState().flow).toBeUndefined();
});
