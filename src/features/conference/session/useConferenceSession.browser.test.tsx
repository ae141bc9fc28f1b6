/*
 * Drives `useConferenceSession` through a small page component, against a test service that can be
 * told what to answer for a path. The two openers read the service's own answer, change a few
 * fields and script the result before they open the page, so that the first load already gets it.
 * The tests then change the service, the assistant or a replaced transcript, and poll for the
 * outcome, because it appears only after React has rendered again.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { streamConferenceSessionEvents } from '#features/live/events/sessionEvents.ts';
import { type SeenBroadcast, unseenBroadcast } from './followBroadcast.ts';
import { useBroadcast } from './useBroadcast.ts';
import { type ConferenceSession, useConferenceSession } from './useConferenceSession.ts';

// With `spy`, the real functions keep running and their calls are recorded, until a test replaces
// one of them.
vi.mock('#features/live/events/sessionEvents.ts', { spy: true });
vi.mock('./useBroadcast.ts', { spy: true });

const slug = 'harbour-day';

/**
 * The form in which the service sends a session: camel-case names, and ids as strings. The hook
 * returns the same id as a number in `session_id`.
 */
interface SessionMessage {
  sessionId: string;
  title: string;
}

async function read<Answer>(path: string): Promise<Answer> {
  const answer = await fetch(`${service.address}/api/v1/${path}`);
  return (await answer.json()) as Answer;
}

/**
 * Each render overwrites `session`, and the returned function reads the latest one. Call it again
 * after every change, because a kept result still has the values of its own render.
 */
function openPage(sessionId: string): () => ConferenceSession {
  let session!: ConferenceSession;
  function Page() {
    session = useConferenceSession({ slug, sessionId: Number(sessionId) });
    return null;
  }
  renderElement(<RouterProvider router={createMemoryRouter([{ path: '*', element: <Page /> }])} />);
  return () => session;
}

/** Opens a session that has had one broadcast. */
async function openEnded(changes = {}): Promise<() => ConferenceSession> {
  const programme = await read<{ sessions: { sessions: SessionMessage[] } }>(`conferences/${slug}`);
  const listed = programme.sessions.sessions.find(
    ({ title }) => title === 'A walk along the quay',
  )!;
  const path = `conferences/${slug}/sessions/${listed.sessionId}`;
  const answer = await read<{ detail: { session: SessionMessage } }>(path);
  // `changes` comes last, so a test can override the defaults. Only the detail is changed here,
  // not the programme that was read above.
  Object.assign(answer.detail.session, { hasMinutes: true, broadcastCount: 1, ...changes });
  await service.script(`GET *${path}`, { body: answer });

  const session = openPage(listed.sessionId);
  // The polled value is no number until the detail has loaded, so this waits for both the detail
  // and the programme.
  await expect
    .poll(() => session().detail && session().schedule.sessions.length)
    .toBeGreaterThan(0);
  return session;
}

/** Opens a session that is live with broadcast 7. `show` lets the service return another broadcast from now on. */
async function openLive() {
  const { sessions } = await read<{ sessions: { sessions: SessionMessage[] } }>(
    `conferences/${slug}`,
  );
  const { sessionId } = sessions.sessions[0]!;
  const path = `conferences/${slug}/sessions/${sessionId}`;
  const answer = await read<{ detail: object }>(path);
  async function show(broadcastId: string, live: boolean) {
    await service.reset();
    const startedAt = '2026-03-05T09:00:00Z';
    // Replaces the broadcast as a whole but keeps the session from the first answer.
    Object.assign(answer.detail, { broadcast: { broadcastId, sessionId: '1', startedAt, live } });
    await service.script(`GET *${path}`, { body: answer }, 9);
  }
  await show('7', true);
  const session = openPage(sessionId);
  await expect.poll(() => session().currentBroadcastId).toBe(7);
  return { session, path, show };
}

/** Replaces the live transcript until the end of the test. */
function mockBroadcast(state: () => Partial<SeenBroadcast>): void {
  // `state` is called in each render, so a test can change its own variable and the next render
  // picks it up. Fields that it omits come from `unseenBroadcast`.
  vi.mocked(useBroadcast).mockImplementation(() => ({
    ...unseenBroadcast,
    ...state(),
    retry() {},
  }));
  onTestFinished(() => void vi.mocked(useBroadcast).mockReset());
}

beforeEach(() => service.reset());

test('names a speaker as in the session, if the programme has another name for the same id', async () => {
  // This id also occurs in the programme. The first copy of the session's speakers gives it the
  // first position, and the last copy gives it this name.
  const session = await openEnded({ speakers: [{ speakerId: 'idris-cole', name: 'Ida Ruiz' }] });
  expect([...session().speakerNames][0]).toEqual(['idris-cole', 'Ida Ruiz']);
});

test('opens the summary when a broadcast ends, until another one begins', async () => {
  let connection: SeenBroadcast['connection'] = 'open';
  mockBroadcast(() => ({ connection }));
  const { session, show } = await openLive();
  session().chooseTab('transcript');
  await expect.poll(() => session().tab).toBe('transcript');
  connection = 'ended';
  // Changing `connection` alone renders nothing. The refresh makes the page read the new value.
  await session().refresh();
  await expect.poll(() => session().tab).toBe('summary');
  // The service still lists the broadcast as live, so the page follows its transcript again.
  connection = 'open';
  session().assistant.setOpen(true);
  await expect.poll(() => session().assistant.open).toBe(true);
  expect(session().tab).toBe('summary');

  // The service may then show an earlier broadcast that was longer.
  await show('6', false);
  await session().refresh();
  await expect.poll(() => session().currentBroadcastId).toBe(6);
  expect(session().tab).toBe('summary');

  // Broadcast 7 had ended and 6 wasn't live, so neither moved the page away from the summary.
  // Broadcast 8 is both new and live.
  await show('8', true);
  await session().refresh();
  await expect.poll(() => session().tab).toBe('transcript');
});

test('shows an unpublished session as long as its live words arrive', async () => {
  let connection: SeenBroadcast['connection'] = 'open';
  mockBroadcast(() => ({ connection }));
  const { session, path } = await openLive();
  await service.reset();
  await service.script(`GET *${path}`, { status: 404 }, 9);
  await expect(session().refresh()).rejects.toThrow();
  // React renders this change together with the effects of the failed request.
  session().assistant.setOpen(true);
  // Wait for this render first: `isGone` was false before the request too, so checking it at once
  // would prove nothing.
  await expect.poll(() => session().assistant.open).toBe(true);
  expect(session().isGone).toBe(false);
  // Words no longer count as arriving while the connection is retried, so the earlier 404 now
  // shows. Closing the assistant triggers the render that reads this value.
  connection = 'retrying';
  session().assistant.setOpen(false);
  await expect.poll(() => session().isGone).toBe(true);
});

test('follows a broadcast again whose stream has ended, if the service still reports it as live', async () => {
  // The stream ends at once. Any result except `exhausted` sets the connection to `ended` and
  // clears the run, so that `resume` may connect again.
  const stream = vi.mocked(streamConferenceSessionEvents).mockResolvedValue('completed');
  onTestFinished(() => void stream.mockReset());
  const { session } = await openLive();
  await expect.poll(() => session().broadcast.connection).toBe('ended');
  // Counted only after the end, so that earlier connections aren't mistaken for the new one. The
  // refresh raises `answers`, which runs the effect that calls `resume`.
  const connections = stream.mock.calls.length;
  await session().refresh();
  await expect.poll(() => stream.mock.calls.length).toBeGreaterThan(connections);
});

test('keeps an unpublished session hidden while the service is unavailable', async () => {
  const session = await openEnded();
  const { session_id } = session().detail!.session;
  // The 503 must not undo what the 404 established. `isOpen` differs between the rounds, because
  // React skips a render when a state is set to the value it already has.
  for (const [status, isOpen] of [
    [404, true],
    [503, false],
  ] as const) {
    await service.script(`GET *sessions/${session_id}`, { status });
    await expect(session().refresh()).rejects.toThrow();
    // React renders this change together with the effects of the failed request.
    session().assistant.setOpen(isOpen);
    await expect.poll(() => session().assistant.open).toBe(isOpen);
    expect(session().isGone).toBe(true);
  }
});

test('shows a session soon after it is published', async () => {
  const { sessions } = await read<{ sessions: { sessions: SessionMessage[] } }>(
    `conferences/${slug}`,
  );
  const { sessionId } = sessions.sessions[0]!;
  await service.script(`GET *conferences/${slug}`, { status: 404 });
  await service.script(`GET *sessions/${sessionId}`, { status: 404 });
  const session = openPage(sessionId);
  // `session()` is undefined until the first render, hence the optional access.
  const failures = () => [session()?.error, session()?.schedule.errorCause];
  await expect.poll(failures).toEqual([expect.anything(), expect.anything()]);
  // Keeps the original function, because calling `Date.now` inside its own replacement would
  // recurse without end.
  const now = Date.now.bind(Date);
  // Moves the clock 61 seconds ahead, just past the programme's refresh interval of 60 seconds.
  // This happens after both failures were seen, so the first requests still ran on the normal
  // time.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
  onTestFinished(() => void vi.restoreAllMocks());
  await expect.poll(() => session().detail?.session.session_id).toBe(Number(sessionId));
});
