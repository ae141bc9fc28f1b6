/*
 * Runs the moment store against a test service, from the request for processing to the summary on
 * the page. Tests hold the processing to look at a state in between and then release it, or script
 * the response to a call to cause a failure. Work of another device or window is imitated by
 * calling the API directly, so that the store has to find out by itself. Many tests end by
 * checking that summaryJobs is empty, because a key left there would show the moment as being
 * processed.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { requestControl } from '#features/continuity/steps/controls.ts';
import { TestDevice, newTestRecording } from '#features/continuity/testDevice.ts';
import { activeRecordingsApi } from '#features/recorderState/activeRecordings/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { momentsApi } from '#models/moments/api.ts';
import { useMomentStore } from '../momentStore.ts';
import { isNoSpeechError } from '#models/moments/noSpeech.ts';
import { MomentWarningCode } from '../display/warnings.ts';
import { momentProcessingApi } from './api.ts';
import { followMoment } from './followMoment.ts';
import type { SummaryJobProgress } from './jobProgress.ts';

const store = () => useMomentStore.getState();
/**
 * Compares the whole call, method and path, so requests for a part below that path are not
 * counted.
 */
const sentTo = async (call: string) =>
  (await service.requests()).filter((request) => request.call === call).length;

beforeEach(async () => {
  await service.reset();
  resetSession();
  // Signs in after both resets, so that the tokens belong to the new session.
  storeTokens(await service.signIn());
});

/**
 * The title is empty unless a test gives one: an empty title is replaced by that of the summary, a
 * given one is kept.
 */
const note = (text: string, title = '') =>
  store().createMoment({ title, sources: [{ type: 'text', text }] });

/** Collects the progress that the page would show for a moment. */
function watchProgress(id: number) {
  const shown: SummaryJobProgress[] = [];
  useMomentStore.subscribe(({ summaryJobs }) => {
    const progress = summaryJobs[id];
    // Compares by identity, because the store also changes for other reasons while the progress
    // stays the same object. A moment that is marked but has no progress yet is skipped.
    if (progress && progress !== shown.at(-1)) shown.push(progress);
  });
  return shown;
}

test('shows the progress of a moment up to its summary, and takes over the title of the summary', async () => {
  const { id } = await note('The first swallow came today.');
  const shown = watchProgress(id);
  await store().loadMoment(id);
  await service.holdProcessing();
  // Both calls must resolve to true, although the count below allows only one request between
  // them.
  const processed = Promise.all([store().processMoment(id), store().processMoment(id)]);
  // Even while the code for the processing is still loading.
  expect(Object.keys(store().summaryJobs)).toEqual([String(id)]);
  await expect.poll(() => shown.at(-1)?.percent).toBeGreaterThan(0);
  await service.release();
  expect(await processed).toEqual([true, true]);
  expect(await sentTo(`POST /moments/${id}/processing-jobs`)).toBe(1);

  // A run begins with a percentage of 0 that is not determinate and says nothing about the
  // progress, so such entries are left out.
  const percents = shown.filter(({ determinate }) => determinate).map(({ percent }) => percent);
  // A single value would be in order whatever the store did.
  expect(percents.length).toBeGreaterThan(1);
  // The list must equal its sorted copy, so 10, 40, 40 would pass and 40, 10 would not.
  expect(percents).toEqual(percents.toSorted((one, other) => one - other));
  const { currentDetail, moments, summaryJobs } = store();
  expect(currentDetail).toMatchObject({
    moment: { status: 'done', title: 'The first swallow came today' },
    editable_transcript: { segments: [{ text: 'The first swallow came today.' }] },
  });
  // The list and the open page hold the same moment, and both must have been updated.
  expect(moments[0]).toEqual(currentDetail!.moment);
  expect(summaryJobs).toEqual({});
});

// Code 1000 is a normal closure and 1012 announces a restart of the service. Neither says that the
// processing has ended, so the store must go on after both.
test.each([1000, 1012])('continues after the stream was closed with code %i', async (code) => {
  const { id } = await note('It was the eleventh of April.', 'My own title');
  await service.holdProcessing();
  const processed = store().processMoment(id);
  // Some progress must have arrived before the connection is cut, or the test would not cover a
  // loss in the middle of the processing.
  await expect.poll(() => store().summaryJobs[id]?.percent).toBeGreaterThan(0);
  await service.cut(code);
  await service.release();
  await processed;
  expect(store().moments[0]).toMatchObject({ status: 'done', title: 'My own title' });
});

test('shows the result on a page that was opened during the processing', async () => {
  const { id } = await note('Open me.');
  await service.holdProcessing();
  const processed = store().processMoment(id);
  // The run has to be known first, so that the page is opened during the processing and not before
  // it.
  await expect.poll(() => store().summaryJobs[id]?.run_id).toBeTruthy();
  // The page loads while the processing finishes, so its response may show the moment before or
  // after the end. The result must appear either way.
  await Promise.all([store().loadMoment(id), service.release(), processed]);
  expect(store().currentDetail).toMatchObject({
    moment: { status: 'done' },
    editable_transcript: { segments: [{ text: 'Open me.' }] },
  });
});

test('rejects if a recording contains no speech', async () => {
  const { id } = await note(' ');
  await store().loadMoment(id);
  // Turns the rejection into a value, so that the kind of the error can be checked.
  const failure = await store()
    .processMoment(id)
    .catch((caught: unknown) => caught);
  expect(isNoSpeechError(failure)).toBe(true);
  expect(store()).toMatchObject({ summaryJobs: {} });
  expect(store().currentDetail!.moment.status).toBe('failed');
});

/** Opens a processed moment, and starts its processing again on another device. */
async function openAndProcessElsewhere(text: string): Promise<number> {
  const { id } = await note(text);
  await store().processMoment(id);
  await store().loadMoment(id);
  // Held only now, because the first processing above has to finish.
  await service.holdProcessing();
  // Goes past the store, which therefore still shows the moment as done.
  await momentProcessingApi.processMoment(id);
  return id;
}

test('marks a moment as being processed until another device has finished it', async () => {
  const id = await openAndProcessElsewhere('Once more.');
  const watched = store().watchRecordedMoment(id, '');
  // Looks for the key and not for a value, since the value is undefined until there is progress.
  await expect.poll(() => id in store().summaryJobs).toBe(true);
  await service.release();
  expect(await watched).toMatchObject({ moment: { status: 'done' } });
  expect(store().summaryJobs).toEqual({});
});

test('follows an open moment that another device processes again', async () => {
  const id = await openAndProcessElsewhere('And again.');
  // Resolves while the processing is still held, so the refresh does not wait for the summary that
  // it follows from here on.
  await store().refreshMoment(id);
  expect(store().currentDetail!.moment.status).toBe('processing');
  await service.release();
  // There is no promise for the end of this following, so the state is polled.
  await expect.poll(() => store().currentDetail!.moment.status).toBe('done');
  await expect.poll(() => store().summaryJobs).toEqual({});
});

test('does not follow a moment that the user left while it was being reloaded', async () => {
  const id = await openAndProcessElsewhere('Never mind.');
  const refreshed = store().refreshMoment(id);
  // Called before the response can have arrived, since the refresh is not awaited until the next
  // line.
  store().cancelMomentLoad();
  await refreshed;
  // The page showed the moment as done before, so this status proves that the response was stored
  // and that just the following was left out.
  expect(store().currentDetail!.moment.status).toBe('processing');
  // The moment would be followed once another response has arrived.
  await momentsApi.getMoment(id);
  expect(id in store().summaryJobs).toBe(false);
});

test('stores the trace id of a failed request at the moment', async () => {
  const { id } = await note('Not today.');
  await store().loadMoment(id);
  const body = { code: 'BUSY', message: 'busy', traceId: 'a'.repeat(32) };
  await service.script(`POST /moments/${id}/processing-jobs`, { status: 500, body });
  await expect(store().processMoment(id)).rejects.toThrow();
  // The caller gets the error, and the moment keeps it too, with the `traceId` of the response
  // stored as `trace_id`.
  expect(store().moments[0]!.processing_error).toMatchObject({
    code: 'BUSY',
    trace_id: 'a'.repeat(32),
  });
});

test('ignores a failed request if another window has created the summary', async () => {
  const { id } = await note('Two windows.');
  await store().loadMoment(id);
  await momentProcessingApi.processMoment(id);
  const isDone = async () => (await momentsApi.getMoment(id)).moment.status === 'done';
  // Asks the service itself, because the store has not been told of this processing.
  await expect.poll(isDone).toBe(true);
  await service.script(`POST /moments/${id}/processing-jobs`, { status: 409 });
  expect(await store().processMoment(id)).toBe(true);
  expect(store().currentDetail).toMatchObject({ moment: { status: 'done' } });
});

// These are the two states in which findLaterRun looks for a run from elsewhere: a failed moment,
// and an open one without a summary document.
test.each([
  ['failed', (id: number) => expect(store().processMoment(id)).rejects.toThrow()],
  ['has not been processed', (id: number) => store().loadMoment(id)],
])('shows the summary from another device for a moment that %s here', async (_, begin) => {
  const { id } = await note(' ');
  await begin(id);
  await momentsApi.addMomentSource(id, { type: 'text', text: 'Added elsewhere.' }, 'added');
  await momentProcessingApi.processMoment(id);
  // Comes after the direct request, so that the count at the end concerns only what the store
  // sends.
  await service.reset();
  expect(await store().processMoment(id)).toBe(true);
  expect(store().moments[0]).toMatchObject({ status: 'done', summary: 'Added elsewhere.' });
  // The store must take over the run that it finds, and not request another one.
  expect(await sentTo(`POST /moments/${id}/processing-jobs`)).toBe(0);
});

test('follows the moment if its processing job cannot be read', async () => {
  const { id } = await note('Lost from sight.');
  await store().loadMoment(id);
  await service.holdProcessing();
  await service.script('GET /moment-processing-jobs/*', { status: 404 }, 99);
  const processed = store().processMoment(id);
  // Searches for a part of the path, because the test does not know the id of the job.
  const looks = async () =>
    (await service.requests()).filter(({ call }) => call.includes('/moment-processing-jobs/'));
  // The processing may finish only after the store has tried to read the job, or the failure would
  // never matter.
  await expect.poll(looks).not.toEqual([]);
  await service.release();
  expect(await processed).toBe(true);
  expect(store().currentDetail).toMatchObject({ moment: { status: 'done' } });
});

test('reports a new summary that failed, even though the moment keeps its old one', async () => {
  const { id } = await note('Keep me.');
  await store().processMoment(id);
  await store().loadMoment(id);
  const run = { run_id: 'anew', document_id: 'new' };
  const running = { ...run, status: 'RUN_STATUS_RUNNING' };
  const failed = { ...run, status: 'RUN_STATUS_FAILED', error: { code: 'X', message: 'Too long' } };
  // The responses about the new run are scripted, so the moment at the service stays done with its
  // old summary. The failure can therefore be learned from the run alone. It is read once as
  // running before it has failed, so that the store has to poll.
  await service.script(`POST /moments/${id}:regenerate`, { status: 200, body: running });
  await service.script('GET /summary/runs/anew', { status: 200, body: running });
  await service.script('GET /summary/runs/anew', { status: 200, body: failed }, 9);
  await expect(store().regenerateMomentSummary(id, 1)).rejects.toThrow('Too long');
  expect(store().summaryJobs).toEqual({});
});

test('continues to follow a moment after errors of the service', async () => {
  const { id } = await note('Patience.');
  await service.holdProcessing();
  // The run id is read from the moment, which has one only after the processing was requested. The
  // `&&` keeps that order.
  const { summary_run_id } =
    (await momentProcessingApi.processMoment(id)) && (await momentsApi.getMoment(id)).moment;
  await service.script(`GET /summary/runs/${summary_run_id}`, { status: 500 });
  const opened = store().loadMoment(id);
  await expect.poll(() => store().currentDetail).toBeTruthy();
  // Scripted once the page has its detail, so that the error hits a later read and not the one
  // that opens the page.
  await service.script(`GET /moments/${id}`, { status: 500 });
  await service.release();
  await opened;
  expect(store().currentDetail).toMatchObject({ moment: { status: 'done' } });
  expect(store().currentDetail!.summary_document).toBeTruthy();
});

test('stops polling for a recording that is still missing long after the processing', async () => {
  const sources = [{ type: 'text' as const, text: 'Ann: Hello.' }];
  const { id } = await store().createMoment({ title: 'Talk', type: 'conversation', sources });
  await store().processMoment(id);
  const before = await sentTo(`GET /moments/${id}`);
  skipWaits(2000);
  expect(await store().watchRecordedMoment(id, '')).toMatchObject({ moment: { status: 'done' } });
  expect(store().summaryJobs).toEqual({});
  // Seven reads match a count of polls since the end that goes from 0 to 6, the value at which
  // missingPart stops expecting the recording.
  expect((await sentTo(`GET /moments/${id}`)) - before).toBe(7);
});

test('shows the live transcript of a recording until its summary is ready', async () => {
  const { id } = await note('Spoken words.');
  const previews = new Set<string | undefined>();
  useMomentStore.subscribe(({ moments }) => previews.add(moments[0]?.transcript_preview));
  const watched = store().watchRecordedMoment(id, 'Spoken w…');
  await expect.poll(() => previews.has('Spoken w…')).toBe(true);
  expect(id in store().summaryJobs).toBe(true);
  // Deleting the moment must end the watch, which then resolves to undefined instead of waiting
  // for a summary.
  await store().deleteMoment(id);
  expect(await watched).toBeUndefined();
  expect(store()).toMatchObject({ summaryJobs: {} });
});

test('removes a followed recording that is deleted elsewhere, together with its speaker review', async () => {
  const { id } = await note('Nobody hears this.');
  store().setSpeakerReview({ moment_id: id, review_id: 'who', items: [] });
  const watched = store().watchRecordedMoment(id, '');
  await expect.poll(() => id in store().summaryJobs).toBe(true);
  // Deletes it at the service only, so the store has to learn of it from the watch and then remove
  // the moment and its review.
  await momentsApi.deleteMoment(id);
  expect(await watched).toBeUndefined();
  expect(store().moments.map((moment) => moment.id)).not.toContain(id);
  expect(store().speakerReviews).toEqual({});
});

test('polls less and less often for a recording that is still on another device', async () => {
  const { id } = await note('Half of it.');
  await store().processMoment(id);
  // Kept from before the spy is set, or the replacement would call itself.
  const { getMoment } = momentsApi;
  // With this warning missingPart answers `recording` before it looks at the number of polls, so
  // the polling doesn't end by itself.
  const warnings = [{ code: MomentWarningCode.RECORDING_INCOMPLETE, metadata: {} }];
  vi.spyOn(momentsApi, 'getMoment').mockImplementation(async (...asked) => ({
    ...(await getMoment(...asked)),
    warnings,
  }));
  // Runs even if the test fails, so that the replaced clock and timer don't reach later tests.
  onTestFinished(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  });
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const waits: number[] = [];
  const { setTimeout } = window;
  vi.stubGlobal('setTimeout', (work: TimerHandler, delay = 0) => {
    // The clock moves in steps of 61,000 ms and pollDelay takes a tenth of the elapsed time, so
    // its waits are multiples of 6100. They are recorded and skipped, while other timers keep
    // their delay.
    const isWait = delay > 0 && delay % 6100 === 0;
    if (isWait) waits.push(delay);
    return setTimeout(work, isWait ? 0 : delay);
  });
  for await (const { missing } of followMoment(id, { signal: new AbortController().signal })) {
    expect(missing).toBe('recording');
    now += 61_000;
    // Two waits are enough to see the growth: 61,000 / 10 = 6100, then 122,000 / 10 = 12,200, both
    // below the longest delay. Without the break the loop would go on.
    if (waits.length === 2) break;
  }
  expect(waits).toEqual([6100, 12_200]);
});

test('notices that another device has paused the recording of the open moment', async () => {
  // This browser stores the recording for another user, so the page doesn't take it for its own.
  const device = new TestDevice(newTestRecording(2));
  await device.connect();
  const [session] = await activeRecordingsApi.listActiveRecordingSessions();
  const { id } = session!.moment;
  // Not awaited, because the page goes on following the recording while the test continues.
  void store().loadMoment(id);
  await expect.poll(() => store().recordingStates[id]).toBe('active');
  await requestControl(device.managed, RecordingControlAction.PAUSE);
  // The change has to travel from the other device through the service, so it gets more time than
  // a poll has by default.
  await expect.poll(() => store().recordingStates[id], { timeout: 15_000 }).toBe('pausing');
  device.managed.dispose();
});
