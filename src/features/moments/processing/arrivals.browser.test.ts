import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storeTokens } from '#transport/session/tokens.ts';
import { momentsApi } from '../api.ts';
import { momentStoreAccess } from '../store/access.ts';
import { firstMomentState, type MomentState } from '../store/state.ts';
import { watchRecordingArrival, watchTranscriptArrival } from './arrivals.ts';

let state: MomentState;
const page = new AbortController();
const store = momentStoreAccess(
  (change) => void (state = { ...state, ...change(state) }),
  () => state,
  page.signal,
);

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn());
});
afterEach(() => void vi.useRealTimers());

/** Opens a moment that was read before the service had any part of it, and looks for them. */
async function openEarly(title: string) {
  const { moments } = await momentsApi.listMoments({ query: title });
  const currentDetail = await momentsApi.getMoment(moments[0]!.id);
  state = { ...firstMomentState(), currentDetail };
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const watches = [watchTranscriptArrival, watchRecordingArrival].map((watch) =>
    watch(store, moments[0]!.id, page.signal),
  );
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  await Promise.all(watches);
  return state.currentDetail!;
}

test('what a moment lacked appears on its page as soon as the service has it', async () => {
  const detail = await openEarly('tides');
  expect(detail.recording?.download_url).toBeTruthy();
  expect(detail.editable_transcript!.segments.length).toBeGreaterThan(1);
  expect(detail.moment.transcript_revision).toBe(1);
});

test('what a note will never have is not looked for again', async () => {
  const detail = await openEarly('newsletter');
  expect(detail.warnings).toEqual([{ code: 'VORLANE_INCLUDE_NOT_APPLICABLE', metadata: {} }]);
  expect(detail.recording).toBeUndefined();
});
