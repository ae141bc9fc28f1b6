import { service } from '#base/testing/service.ts';
import { MemoryRouter, Route, Routes } from 'react-router';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { firstTexts } from '#i18n/languages.ts';
import '#ui/styles/styles.css';
import ConferenceSessionPage from './ConferenceSessionPage.tsx';

beforeAll(() => firstTexts);
beforeEach(() => service.reset());

const talk = 'A walk along the quay';

/** Opens the page of a session, and tells where the service has it. */
async function openSession({ slug = 'harbour-day', title = talk, query = '' } = {}) {
  const answer = await fetch(`${service.address}/api/v1/conferences/${slug}/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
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

test('the link to a broadcast that was deleted leads to its session', async () => {
  await openSession({ query: '?broadcast=987654' });
  await expect.element(page.getByRole('heading', { name: talk })).toBeVisible();
});

test('whoever asks something in a session that is taken back for a moment still has their words', async () => {
  const session = await openSession();
  await page.getByRole('button', { name: 'Assistant' }).click();
  const question = page.getByRole('textbox', { name: 'Ask' });
  await question.fill('How high was it?');

  await service.script(session, { status: 404 });
  lookAgain();
  await expect.element(page.getByText('This event doesn’t exist')).toBeVisible();
  await expect.element(question).not.toBeInTheDocument();
  lookAgain();
  await expect.element(question).toHaveValue('How high was it?');
});

test.each([
  ['goes on at its place with it', 0, false],
  ['waits at its place if that takes long', 11 * 60_000, true],
])('a replay that ends because its session is taken back %s', async (_, away, isPaused) => {
  const session = await openSession({
    slug: 'sharing-streets',
    title: 'Forty-two tools and no lock',
  });
  await page.getByRole('button', { name: 'Play' }).click();
  const video = () => document.querySelector('video')!;
  video().currentTime = 12;
  await expect.poll(() => video().currentTime).toBeGreaterThan(12);

  // One broadcast of it is asked for first.
  await service.script(session, { status: 404 }, 2);
  await service.script(`${session}/broadcasts/*/replay-access`, { status: 404 });
  video().dispatchEvent(new Event('error'));
  await expect.element(page.getByText('This event doesn’t exist')).toBeVisible();
  const now = Date.now.bind(Date);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + away);
  onTestFinished(() => void vi.restoreAllMocks());
  const loaded = new Promise((resolve) =>
    video().addEventListener('loadedmetadata', resolve, { once: true }),
  );
  lookAgain();
  await loaded;
  expect(video().currentTime).toBeGreaterThanOrEqual(12);
  expect(video().paused).toBe(isPaused);
});
