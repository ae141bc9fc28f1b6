/*
 * Renders the programme in a real browser, because its scrolling depends on measured positions and
 * on the imported styles. The fixed height of the wrapper makes the list overflow.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import '#ui/styles/styles.css';
import { SessionProgramme } from './SessionProgramme.tsx';
import type { LoadedSession } from './useConferenceSession.ts';

const sessions = Array.from({ length: 60 }, (_, index) => ({
  session_id: index + 1,
  title: `Talk ${index + 1}`,
  starts_at: '2026-05-04T09:00:00Z',
  speakers: [],
})) as unknown as ConferenceSessionRecord[];

test('scrolls a long programme to the current session', async () => {
  const session = { slug: 'looms', sessionId: 40, schedule: { sessions } } as LoadedSession;
  renderElement(
    <MemoryRouter>
      <div style={{ height: 400 }}>
        <SessionProgramme session={session} />
      </div>
    </MemoryRouter>,
  );
  // Role names match as substrings, yet "Talk 40" fits just one of the 60 titles. Talk 20 must be
  // out of view, which shows that the list has scrolled past it.
  await expect.element(page.getByRole('link', { name: 'Talk 40' })).toBeInViewport();
  await expect.element(page.getByRole('link', { name: 'Talk 20' })).not.toBeInViewport();
});
