/*
 * Runs the observer store against a test service, with the tests themselves playing the other
 * device. The setup creates a run with two spoken lines and keeps it in `session` and `runId`,
 * which the helpers read when they are called. A typical test starts `observe` without awaiting
 * it, waits until the store shows the expected lines, then speaks, cuts the connection or
 * completes the run. One test calls `streamRunEvents` directly, because the store would not let it
 * choose a starting sequence.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { momentsApi } from '#models/moments/api.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useRemoteRecordingObserverStore } from './observerStore.ts';
import { streamRunEvents } from './streamRunEvents.ts';

const { observe, reset } = useRemoteRecordingObserverStore.getState();
/**
 * Reads the state anew on each call, so that polling sees later changes.
 */
const observed = () => useRemoteRecordingObserverStore.getState();
const lines = () => observed().live.segments.map(({ text }) => text);
/** Loading a snapshot may take three attempts. */
const see = (...expected: string[]) => expect.poll(lines).toEqual(expected);
const transcript = 'GET /summary/runs/*/transcript';

let session: ActiveRecordingSession;
let runId: string;
const say = (text: string) => summaryRunsApi.sendSummaryRealtimeEvent(runId, { final: { text } });
/**
 * Tests compare two of these counts instead of expecting a fixed number, since joining may itself
 * need several requests.
 */
const countRequests = async (call: RegExp) =>
  (await service.requests()).filter((request) => call.test(request.call)).length;

/** Another device is recording, and two lines have been spoken. */
beforeEach(async () => {
  // Comes first because it aborts an observation that the previous test left running.
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
  const { moment } = await momentsApi.getMoment(1);
  const summary_run = await summaryRunsApi.createSummaryRun({ realtime: { sessionId: 'other' } });
  session = { moment, summary_run };
  // Must be set before the first `say`, which sends to this run.
  runId = summary_run.run_id;
  await say('One');
  await say('Two');
});

test('joins a running recording and follows it to its end', async () => {
  // Not awaited, because the promise settles only when following ends, and that happens later in
  // this test.
  void observe(session);
  await see('One', 'Two');
  await say('Three');
  await see('One', 'Two', 'Three');
  // Counted once the lines have arrived, so the requests for joining are included. An equal count
  // after the cut shows that the stream continued from its last event.
  const snapshots = await countRequests(/observer-snapshot/);
  await service.cut(1012);
  await say('Four');
  await see('One', 'Two', 'Three', 'Four');
  expect(await countRequests(/observer-snapshot/)).toBe(snapshots);

  await summaryRunsApi.completeSummaryRun(runId);
  await expect.poll(() => observed().completed?.run.status).toBe('completed');
  expect(observed()).toMatchObject({ end: 'completed', failed: false });
  expect(useMomentStore.getState().moments).toMatchObject([{ id: session.moment.id }]);
});

test('does not report a failed recording if a single request at its end fails', async () => {
  void observe(session);
  await see('One', 'Two');
  // Scripted before the run completes, otherwise the request could already have been answered
  // normally.
  await service.script(`GET /summary/runs/${session.moment.summary_run_id}`, { status: 500 });
  await summaryRunsApi.completeSummaryRun(runId);
  await expect.poll(() => observed().completed?.run.status).toBe('completed');
});

test('follows a recording over more short interruptions than a single stream has retries', async () => {
  void observe(session);
  const said = ['One', 'Two'];
  // From the second pass on, the new line is spoken after a cut, so it can only arrive over a
  // renewed connection. Waiting for it before the next cut makes the seven interruptions separate
  // ones.
  for (const text of ['3', '4', '5', '6', '7', '8', '9']) {
    await see(...said);
    await say(text);
    said.push(text);
    await see(...said);
    await service.cut(1012);
  }
  // Shows that the seventh cut was overcome too, as the loop ends right after it.
  await say('Still here');
  await see(...said, 'Still here');
  expect(observed().failed).toBe(false);
});

test('continues after a lost connection without loading a new snapshot', async () => {
  void observe(session);
  await see('One', 'Two');
  // Once this line arrives, the websocket is open.
  await say('Three');
  await see('One', 'Two', 'Three');
  const snapshots = await countRequests(/observer-snapshot/);
  await service.cut(1000);
  // Unlike the cuts with 1012 in the other tests, this one isn't bridged silently: the store
  // reports a failure.
  await expect.poll(() => observed().failed).toBe(true);
  await say('Four');
  // The store still holds this run id, so `observe` returns early without `force` and the failure
  // stays set.
  void observe(session);
  expect(observed().failed).toBe(true);
  // With `force`, the store isn't reset, so the lines and the last sequence number survive. The
  // failure is cleared before the first await in `observe`, which is why the next line can check
  // it without polling.
  void observe(session, true);
  expect(observed().failed).toBe(false);
  await see('One', 'Two', 'Three', 'Four');
  expect(await countRequests(/observer-snapshot/)).toBe(snapshots);
});

test('loads a new snapshot if the service has lost its events', async () => {
  const onSnapshot = vi.fn();
  const events: bigint[] = [];
  const closed = new AbortController();
  // The service has only two events here, so 99 lies beyond its last one. As the number isn't 0,
  // no snapshot is loaded at the start, and the one expected below must come from `recover` during
  // streaming.
  const ended = streamRunEvents({
    runId,
    afterSequence: 99n,
    onSnapshot,
    onEvent: ({ sequence }) => events.push(sequence),
    signal: closed.signal,
  });
  // Waiting here keeps the completion out of the snapshot. It then has to arrive as an event of
  // its own, number 3 after the two spoken lines.
  await expect.poll(() => onSnapshot).toHaveBeenCalledOnce();
  await summaryRunsApi.completeSummaryRun(runId);
  expect(await ended).toBe('completed');
  expect(events).toEqual([3n]);
});

/**
 * Builds a transcript answer whose revision matches its checkpoint, both '2'. `more` is spread
 * last, so a test can break this match or add segments.
 */
const page = (more: object) => ({
  status: 200,
  body: {
    observer_checkpoint_id: '2',
    transcript: { run_id: runId, revision: '2', speaker_map_revision: '1', ...more },
  },
});

test('loads an inconsistent snapshot again, but gives up after a few attempts', async () => {
  // Two bad answers, with revision 3 against checkpoint 2, leave the third attempt to the real
  // service, so the lines still appear.
  await service.script(transcript, page({ revision: '3' }), 2);
  void observe(session);
  await see('One', 'Two');
  // Without this, the second `observe` would return early, because the run would count as already
  // followed.
  reset();

  const twice = { segment_id: 'a', text: 'One' };
  // The same segment id occurs twice in one page. Three such answers use up all attempts, so the
  // observer fails and its live state stays empty.
  await service.script(transcript, page({ segments: [twice, twice] }), 3);
  void observe(session);
  await expect.poll(() => observed().failed).toBe(true);
  expect(lines()).toEqual([]);
});

test('recognizes a recording that was deleted after its end', async () => {
  const { moment } = await momentsApi.getMoment(2);
  // Pairs the run from the setup with another moment, which can be deleted while the run itself
  // remains.
  void observe({ ...session, moment });
  await see('One', 'Two');
  // Deleted before the run completes, so the moment is already missing when the observer learns of
  // the end. A not-found failure must count as a deletion, not as a failed observation.
  await momentsApi.deleteMoment(2);
  await summaryRunsApi.completeSummaryRun(runId);
  await expect.poll(observed).toMatchObject({ deleted: true, failed: false });
});

test('stops following when the user signs out', async () => {
  void observe(session);
  await see('One', 'Two');
  resetSession();
  // Checked without polling: the store must be empty as soon as the session is reset.
  expect(observed()).toMatchObject({ runId: '', live: { segments: [] } });
});
