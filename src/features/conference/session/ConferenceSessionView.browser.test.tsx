import { service } from '#base/testing/service.ts';
import { MemoryRouter, Route, Routes } from 'react-router';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { firstTexts } from '#i18n/languages.ts';
import '#ui/styles/styles.css';
import ConferenceSessionPage from './ConferenceSessionPage.tsx';

beforeAll(() => firstTexts);
beforeEach(() => service.reset());

const slug = 'harbour-day';

const talk = 'A walk along the quay';

/** Opens the page of a session, and tells its number. */
async function openSession(query = ''): Promise<string> {
  const answer = await fetch(`${service.address}/api/v1/conferences/${slug}/sessions`);
  const { sessions } = (await answer.json()) as {
    sessions: { sessions: { sessionId: string; title: string }[] };
  };
  const { sessionId } = sessions.sessions.find(({ title }) => title === talk)!;
  const path = pathPattern(appRoutes.conferenceSession(':slug', ':sessionId'));
  renderElement(
    <MemoryRouter initialEntries={[appRoutes.conferenceSession(slug, sessionId) + query]}>
      <Routes>
        <Route path={path} element={<ConferenceSessionPage />} />
      </Routes>
    </MemoryRouter>,
  );
  return sessionId;
}

test('the link to a broadcast that was deleted leads to its session', async () => {
  await openSession('?broadcast=987654');
  await expect.element(page.getByRole('heading', { name: talk })).toBeVisible();
});

test('whoever asks something in a session that is taken back for a moment still has their words', async () => {
  const sessionId = await openSession();
  await page.getByRole('button', { name: 'Assistant' }).click();
  const question = page.getByRole('textbox', { name: 'Ask' });
  await question.fill('How high was it?');

  const lookAgain = () => window.dispatchEvent(new Event('focus'));
  await service.script(`GET /conferences/${slug}/sessions/${sessionId}`, { status: 404 });
  lookAgain();
  await expect.element(page.getByText('This event doesn’t exist')).toBeVisible();
  await expect.element(question).not.toBeInTheDocument();
  lookAgain();
  await expect.element(question).toHaveValue('How high was it?');
});
