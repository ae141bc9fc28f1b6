/*
 * Tests how summary requests for new notes survive failures of the service. A request that fails
 * temporarily leaves the moment id in the pending list, and summarizePendingMoments works through
 * that list on a later visit. The tests check when an id leaves the list and how often the service
 * or the failure callback is called.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { pendingSummaries } from '#models/moments/pendingSummaries.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { requestSummary, summarizePendingMoments } from './requestSummary.ts';

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn());
});

async function writeNote(): Promise<number> {
  const sources = [{ type: 'text' as const, text: 'The first swallow came today.' }];
  return (await momentsApi.createMoment({ title: '', sources })).id;
}

const reportFailure = vi.fn();

test('summarises a note once, after an outage of the service', async () => {
  const id = await writeNote();
  const asking = `POST /moments/${id}/processing-jobs`;
  // The high count keeps the outage going for the whole request. requestSummary still resolves,
  // because a temporary failure only leaves the id pending.
  await service.script(asking, { status: 503 }, 99);
  await requestSummary(id);
  expect(pendingSummaries()).toEqual([id]);

  await service.reset();
  await summarizePendingMoments(reportFailure);
  expect((await momentsApi.getMoment(id)).moment.status).toBe('done');
  expect(pendingSummaries()).toEqual([]);
  // The list is empty by now, so this second pass must not send another request.
  await summarizePendingMoments(reportFailure);
  const asked = (await service.requests()).filter(({ call }) => call === asking);
  expect(asked).toHaveLength(1);
});

test('gives up after repeated failures, and reports them once', async () => {
  const id = await writeNote();
  await service.script(`POST /moments/${id}/processing-jobs`, { status: 500 }, 99);
  await requestSummary(id);
  // Failures must add up across sessions, so each visit starts a new one. The first request and
  // ten visits allow up to eleven attempts, enough to reach the limit of 10 failures.
  for (let visit = 0; visit < 10; visit += 1) {
    resetSession();
    storeTokens(await service.signIn());
    await summarizePendingMoments(reportFailure);
  }
  // Giving up removes the id from the list, so later visits have nothing left to report.
  expect(reportFailure.mock.calls).toEqual([[id, expect.any(Error)]]);
  expect(pendingSummaries()).toEqual([]);
});
