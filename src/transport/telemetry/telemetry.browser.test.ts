/*
 * Runs the telemetry modules in a browser against a local service, then checks which requests
 * arrived. A test scripts the answers first, triggers an event, and polls the request log, because
 * events are sent in the background. The outbox in local storage and the session are shared by the
 * tests, so both are set up again before each one.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { accessTokenUserId, clearTokens, storeTokens } from '#transport/session/tokens.ts';
import { recordContentFailure, recordMomentShared } from './behaviorAnalytics.ts';
import { flushBehaviorAnalytics } from './behaviorOutbox.ts';
import { sendTranscriptRevisionConflictEvent } from './editorEvents.ts';
import { reportClientErrorThrottled } from './errorReports.ts';
import { installUiExperienceReporter } from './uiExperienceReporter.ts';

/**
 * Serves both to script answers and to filter the log, so it has to be the method, one space and
 * the path.
 */
const batchCall = 'POST /analytics/behavior-events:batch';

interface SentEvent {
  context: { eventId: string };
  momentShared?: { momentId: string; channel: string };
  contentAction?: { errorCode: string };
}

/**
 * Returns one inner list per request. Its length therefore counts attempts, including failed ones,
 * and not events.
 */
async function batches(): Promise<SentEvent[][]> {
  const requests = await service.requests();
  return requests
    .filter(({ call }) => call === batchCall)
    .map(({ body }) => (body as { events: SentEvent[] }).events);
}

const answer = (status: number, times = 1) =>
  service.script(batchCall, { status, body: {} }, times);

// An event left in the outbox by an earlier test would be sent by the next flush and change the
// counts.
beforeEach(async () => {
  localStorage.removeItem('vorlane.behavior_outbox.1.1');
  clearTokens();
  await service.reset();
  storeTokens(await service.signIn());
});
// Restores the clock even if the test that fakes it fails.
afterEach(() => vi.useRealTimers());

test('sends an event again after a failure, with the same id', async () => {
  await answer(503);
  recordMomentShared(42, 'copy');
  await expect.poll(batches).toHaveLength(1);
  const [key] = Object.keys(localStorage).filter((name) => name.includes('behavior_outbox'));
  const stored = JSON.parse(localStorage.getItem(key!)!);
  // Puts a malformed entry ahead of the stored event, to check that it doesn't block the events
  // behind it.
  localStorage.setItem(key!, JSON.stringify([{ context: 7 }, ...stored]));

  await answer(200);
  await flushBehaviorAnalytics();
  const [failed, sent] = await batches();
  // Compares the whole batches, which covers the event id and also shows that the malformed entry
  // wasn't sent.
  expect(sent).toEqual(failed);
  expect(sent).toMatchObject([
    { momentShared: { momentId: '42', channel: 'SHARE_CHANNEL_COPY_LINK' } },
  ]);
  // The flush has to remove the malformed entry too, not just the event that was sent.
  expect(localStorage.getItem(key!)).toBe('[]');
});

test('sends many events in several requests', async () => {
  await answer(503);
  for (let id = 1; id <= 502; id += 1) recordMomentShared(id, 'copy');
  await expect.poll(batches).toHaveLength(1);
  // Clears the failed first attempt from the log, so that only the batches of the flush are
  // counted.
  await service.reset();
  await answer(200, 9);
  await flushBehaviorAnalytics();
  const sent = (await batches()).map((batch) => batch.length);
  // Five batches of 100 make 500, so two of the 502 events are expected not to be sent. Which two
  // isn't checked.
  expect(sent).toEqual([100, 100, 100, 100, 100]);
});

test('windows that come online at the same time send each event once', async () => {
  await answer(503);
  recordMomentShared(42, 'copy');
  await expect.poll(batches).toHaveLength(1);
  await service.reset();
  // The delay keeps the first request under way while the other window flushes. The second
  // scripted answer means that a duplicate would succeed as well, and show up in the count.
  await service.script(batchCall, { status: 200, body: {}, delayMs: 200 }, 2);
  // Under another URL, the browser loads the module again, as another window would.
  const address = new URL('./behaviorOutbox.ts?window=2', import.meta.url).href;
  const otherWindow: typeof import('./behaviorOutbox.ts') = await import(
    /* @vite-ignore */ address
  );
  await Promise.all([flushBehaviorAnalytics(), otherWindow.flushBehaviorAnalytics()]);
  expect(await batches()).toHaveLength(1);
});

// A code from the service takes precedence over the status and is normalized: "TRANSCRIPT
// CONFLICT!" becomes "transcript_conflict". Without a code, status 404 gives "not_found".
test.each([
  [{ response: { status: 409, data: { code: 'TRANSCRIPT CONFLICT!' } } }, 'transcript_conflict'],
  [{ response: { status: 404 } }, 'not_found'],
  [{ code: 'ERR_NETWORK' }, 'network'],
  [new Error('odd'), 'client_error'],
])('records the cause of a failed export (case %#)', async (failure, errorCode) => {
  await answer(200);
  // A cancelled export must leave no event. The expectation below would fail with a second event,
  // since `toMatchObject` also compares the lengths of arrays.
  recordContentFailure(42, 'export', 'pdf', new DOMException('stopped', 'AbortError'));
  recordContentFailure(42, 'export', 'pdf', failure);
  await expect.poll(batches).toMatchObject([[{ contentAction: { errorCode } }]]);
});

const sentAtOnce = async () =>
  (await service.requests())
    .filter(({ call }) => call === 'POST /analytics/behavior-events')
    .map(({ body }) => body);

test('an editor reports refused edits at once', async () => {
  await service.script('POST /analytics/behavior-events', {
    status: 200,
    body: { receipt: { behaviorEventId: 'b1' } },
  });
  const edits = [
    { kind: 'delete' as const, segment_id: 's1' },
    { kind: 'upsert' as const, text: 'new', after_segment_id: 's2' },
  ];
  // A start that is a day ahead, as after the clock was set back, must not prevent the event.
  const tomorrow = Date.now() + 86_400_000;
  const receipt = await sendTranscriptRevisionConflictEvent('e1', tomorrow, 'r1', 3, 4, edits);
  expect(receipt?.behaviorEventId).toBe('b1');
  const [event] = await sentAtOnce();
  // In the JSON form of protobuf, 64-bit integers are strings, so revision 3 arrives as "3", and
  // the chosen case of a change appears as a plain field.
  expect(event).toMatchObject({
    transcriptRevisionConflict: {
      editSession: { editSessionId: 'e1' },
      expectedRevision: '3',
      observedRevision: '4',
      draftEdits: [{ deleteSegmentId: 's1' }, { upsert: { text: 'new' }, afterSegmentId: 's2' }],
      resolution: 'CONFLICT_RESOLUTION_ABANDONED',
    },
  });
});

test('reports the theme of a signed-in user after the attributes have been set', async () => {
  await service.script('POST /analytics/behavior-events', { status: 200, body: {} }, 9);
  // `subscribe` never calls its listener, so the report must come from the first check or from the
  // change of the attributes.
  const stop = installUiExperienceReporter({ id: accessTokenUserId, subscribe: () => () => {} });
  Object.assign(document.documentElement.dataset, { uiVersion: '2', ui2Theme: 'forest' });
  await expect
    .poll(sentAtOnce)
    .toMatchObject([{ uiExperience: { uiVersion: 2, themeId: 'forest' } }]);
  stop();
});

test('limits the reports of a page with repeated errors', async () => {
  // Only `performance` is faked. The real timers keep running, which `expect.poll` needs.
  vi.useFakeTimers({ toFake: ['performance'] });
  // The fake clock begins at 0, but the module has already stored a later time.
  vi.advanceTimersByTime(86_400_000);
  const reported = async () =>
    (await service.requests())
      .filter(({ call }) => call === 'POST /client-errors')
      .map(({ body }) => (body as { message: string }).message);
  // The second "a" is refused as a repeat, "b" and "c" use up the bucket of three, and "d" finds
  // it empty. The bigint checks that details which plain JSON can't hold are accepted.
  for (const message of ['a', 'a', 'b', 'c', 'd'])
    reportClientErrorThrottled('recorder', message, { size: 1n });
  await expect.poll(reported).toHaveLength(3);
  // Two seconds refill one token. "a" is still within its quiet minute and is refused before it
  // can take the token, so "e" gets it.
  vi.advanceTimersByTime(2000);
  reportClientErrorThrottled('recorder', 'a', {});
  reportClientErrorThrottled('recorder', 'e', {});
  await expect.poll(reported).toHaveLength(4);
  // Sorted because the reports are sent without waiting for each other, so their order of arrival
  // isn't fixed.
  expect((await reported()).sort()).toEqual(
    ['a', 'b', 'c', 'e'].map((code) => `[recorder] ${code}`),
  );
});
