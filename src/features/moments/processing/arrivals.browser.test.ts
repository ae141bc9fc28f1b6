/*
 * Runs the two arrival watchers against the test service, with a plain variable in place of the
 * page's store. `openEarly` puts a moment into that variable, lets both watchers finish and
 * returns what they left there. The last test runs only the recording watcher on scripted replies,
 * to count its requests.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { beforeEach, expect, test } from 'vitest';
import { storeTokens } from '#transport/session/tokens.ts';
import { momentsApi } from '#records/moments/api.ts';
import { momentStoreAccess } from '../store/access.ts';
import { firstMomentState, type MomentState } from '../store/state.ts';
import { watchRecordingArrival, watchTranscriptArrival } from './arrivals.ts';

let state: MomentState;
const page = new AbortController();
/**
 * Merges each change over the state, because the watchers return only the fields they change, or
 * an empty object.
 */
const store = momentStoreAccess(
  (change) => void (state = { ...state, ...change(state) }),
  () => state,
  page.signal,
);

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn());
});

/** Opens a moment that was read before the service had any part of it, and looks for them. */
async function openEarly(title: string) {
  const { moments } = await momentsApi.listMoments({ query: title });
  const currentDetail = await momentsApi.getMoment(moments[0]!.id);
  state = { ...firstMomentState(), currentDetail };
  // Must equal the pause between two looks of the watchers, which is 5000 milliseconds.
  skipWaits(5000);
  const watches = [watchTranscriptArrival, watchRecordingArrival];
  // Both watchers write to the same moment, so neither may overwrite what the other has added.
  await Promise.all(watches.map((watch) => watch(store, moments[0]!.id, page.signal)));
  return state.currentDetail!;
}

test('what a moment lacked appears on its page as soon as the service has it', async () => {
  const detail = await openEarly('tides');
  expect(detail.recording?.download_url).toBeTruthy();
  expect(detail.editable_transcript!.segments.length).toBeGreaterThan(1);
  expect(detail.moment.transcript_revision).toBe(1);
});

test('what a moment will never have is not looked for again', async () => {
  const detail = await openEarly('Car park');
  expect(detail.warnings).toEqual([{ code: 'VORLANE_INCLUDE_NOT_APPLICABLE', metadata: {} }]);
  expect(detail.recording).toBeUndefined();
});

test('a recording that does not come is looked for six times after the end', async () => {
  const { moments } = await momentsApi.listMoments({ query: 'tides' });
  const [{ id }] = moments as [(typeof moments)[0]];
  state = { ...firstMomentState(), currentDetail: await momentsApi.getMoment(id) };
  const moment = { id, type: 'MOMENT_TYPE_CONVERSATION', status: 'MOMENT_STATUS_DONE' };
  // Keeps the two requests above out of the count at the end.
  await service.reset();
  // The reply has neither a recording nor a warning, so the watcher can stop only by its own count
  // of looks.
  await service.script(`GET /moments/${id}`, { body: { detail: { moment } } }, 6);
  skipWaits(5000);
  await watchRecordingArrival(store, id, page.signal);
  expect(await service.requests()).toHaveLength(6);
  expect(state.currentDetail!.recording).toBeUndefined();
});
