/*
 * Runs the session page in a browser against a test service whose answers can be replaced with
 * `service.script`. `openSession` renders the page and returns the name of its request, which a
 * test then scripts to fail. `lookAgain` imitates a return to the window, which makes the open
 * page request the session again. Tests that move the clock restore it when they finish.
 */
import { service } from '#base/testing/service.ts';
import { MemoryRouter, Route, Routes } from 'react-router';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import '#ui/styles/styles.css';
import ConferenceSessionPage from './ConferenceSessionPage.tsx';

beforeEach(() => service.reset());

const talk = 'A walk along the quay';

/** Opens the page of a session, and returns the request that loads this session. */
async function openSession({ slug = 'harbour-day', title = talk, query = '' } = {}) {
  const answer = await fetch(`${service.address}/api/v1/conferences/${slug}/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
  // Finds the id by title, so the tests contain no ids of the service. An unknown title throws
  // here, before anything is rendered.
  const { sessionId } = sessions.sessions.find((session) => session.title === title)!;
  const path = pathPattern(appRoutes.conferenceSession(':slug', ':sessionId'));
  renderElement(
    <MemoryRouter initialEntries={[appRoutes.conferenceSession(slug, sessionId) + query]}>
      <Routes>
        <Route path={path} element={<ConferenceSessionPage />} />
      </Routes>
    </MemoryRouter>,
  );
  return `GET /conferences/${slug}/sessions/${sessionId}`;
}

const lookAgain = () => window.dispatchEvent(new Event('focus'));

test('shows the session if the link leads to a deleted broadcast', async () => {
  await openSession({ query: '?broadcast=987654' });
  await expect.element(page.getByRole('heading', { name: talk })).toBeVisible();
});

test('keeps an unsent question while the session is unpublished', async () => {
  const session = await openSession();
  await page.getByRole('button', { name: 'Assistant' }).click();
  const question = page.getByRole('textbox', { name: 'Ask' });
  await question.fill('How high was it?');

  // The 404 answers one request only: the first `lookAgain` hides the session, and the second gets
  // the real session again.
  await service.script(session, { status: 404 });
  lookAgain();
  await expect.element(page.getByText('This event doesn’t exist')).toBeVisible();
  await expect.element(question).not.toBeInTheDocument();
  lookAgain();
  await expect.element(question).toHaveValue('How high was it?');
});

test.each([
  ['plays on afterwards', 0, false],
  ['stays paused after a long time', 11 * 60_000, true],
])(
  'keeps the position of a replay whose session is unpublished, and %s',
  async (_, away, isPaused) => {
    const session = await openSession({
      slug: 'sharing-streets',
      title: 'Forty-two tools and no lock',
    });
    await page.getByRole('button', { name: 'Play' }).click();
    const video = () => document.querySelector('video')!;
    video().currentTime = 12;
    // A time beyond 12 shows that the video really plays on after the seek, and didn't just take
    // the new position.
    await expect.poll(() => video().currentTime).toBeGreaterThan(12);

    // Both answers must be in place before the error event. `lookAgain` isn't called here, because
    // the failed player alone must lead the page to notice that the session is gone.
    await service.script(session, { status: 404 });
    await service.script(`${session}/broadcasts/*/replay-access`, { status: 404 });
    video().dispatchEvent(new Event('error'));
    await expect.element(page.getByText('This event doesn’t exist')).toBeVisible();
    // Keeps the real clock before it is replaced; otherwise the mock would call itself without
    // end. The clock jumps after the session has disappeared, so the jump counts as time away.
    const now = Date.now.bind(Date);
    vi.spyOn(Date, 'now').mockImplementation(() => now() + away);
    onTestFinished(() => void vi.restoreAllMocks());
    // Listens before `lookAgain`, or the event could be missed. The video is looked up while the
    // page says that the event doesn't exist, so the player must have stayed in the document.
    const loaded = new Promise((resolve) =>
      video().addEventListener('loadedmetadata', resolve, { once: true }),
    );
    lookAgain();
    await loaded;
    expect(video().currentTime).toBeGreaterThanOrEqual(12);
    expect(video().paused).toBe(isPaused);
  },
);

test('says that a talk without a broadcast has ended only when guests no longer wait for it', async () => {
  const now = Date.now.bind(Date);
  const clock = vi.spyOn(Date, 'now');
  onTestFinished(() => void vi.restoreAllMocks());
  const wait = (minutes: number) => clock.mockImplementation(() => now() + minutes * 60_000);

  // This talk ends between 105 and 135 minutes from now.
  wait(150);
  // The talk is now 15 to 45 minutes past its end, yet guests are still told that the broadcast
  // may come.
  await openSession({ title: 'Build a tide gauge in an hour' });
  await expect.element(page.getByText('No minutes yet')).toBeVisible();
  await expect.element(page.getByText('The broadcast hasn’t started yet')).toBeVisible();

  // The talk is now 105 to 135 minutes past its end, and the page that is already open must change
  // its texts.
  wait(240);
  lookAgain();
  await expect.element(page.getByText('This session has none.')).toBeVisible();
  await expect.element(page.getByText('Ended', { exact: true })).toBeVisible();
});
