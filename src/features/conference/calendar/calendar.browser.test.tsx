/*
 * Renders the whole calendar view in a browser and checks what a user meets there: names, texts
 * and focus, plus some elements of the calendar library. The session times are built from local
 * date parts, so the expected clock times don't depend on the time zone of the machine. The
 * language outlasts a test, and the first one ends in French, so each test sets English first.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { setLanguage } from '#i18n/languages.ts';
import '#ui/styles/styles.css';
import { groupConferenceSessionsByDay } from '../schedule.ts';
import { ConferenceCalendarView } from './ConferenceCalendarView.tsx';

/**
 * Runs from 23:30 to 00:30 and so touches two days. It is neither live nor has minutes, which
 * leaves the badge to its times.
 */
const nightWatch: ConferenceSessionRecord = {
  session_id: 7,
  conference_id: 1,
  title: 'Night watch',
  description: '',
  speakers: [],
  starts_at: new Date(2025, 4, 7, 23, 30).toISOString(),
  ends_at: new Date(2025, 4, 8, 0, 30).toISOString(),
  status: 'scheduled',
  published: true,
  live: false,
  has_minutes: false,
  broadcast_count: 0,
  etag: '1',
};

/**
 * Ends at exactly 00:00, the edge case that `withinDay` turns into 23:59.
 */
const lastTalk: ConferenceSessionRecord = {
  ...nightWatch,
  session_id: 8,
  title: 'Last talk',
  starts_at: new Date(2025, 4, 7, 22, 0).toISOString(),
  ends_at: new Date(2025, 4, 8, 0, 0).toISOString(),
};

test('shows and opens a session that lasts past midnight, and translates the calendar', async () => {
  await setLanguage('en');
  const days = groupConferenceSessionsByDay([nightWatch, lastTalk]);
  const place = renderElement(
    <MemoryRouter>
      <ConferenceCalendarView
        slug="quay"
        days={days}
        dayKey={days[0]!.key}
        onSelectDay={() => {}}
      />
    </MemoryRouter>,
  );
  // A session that ends at midnight appears only on its own day.
  await expect
    .poll(() => place.querySelector('.sx__time-grid-event[data-event-id="8"]'))
    .toBeTruthy();
  const watch = page.getByRole('button', { name: /Night watch/ });
  await expect.element(watch).toHaveTextContent('23:30 Night watch');
  await watch.click();
  const peek = page.getByRole('dialog', { name: 'Night watch' });
  // The badge follows the times without a space, because the text of neighbouring elements is
  // simply joined.
  await expect.element(peek).toHaveTextContent('23:30 – 00:30Ended');
  // Click without a pointer event, because a press outside the panel would close it anyway.
  place.querySelector<HTMLElement>('[aria-label="Later"]')!.click();
  // The panel stays in the document until its closing animation ends, so this has to wait.
  await expect.element(peek).not.toBeInTheDocument();

  // Looks up the element at each poll, since the calendar may replace it.
  const dayName = () => place.querySelector('.sx__week-grid__day-name')?.textContent;
  // A narrow window opens in the day view, where one step from Wednesday, May 7, gives Thursday. A
  // wide one shows weeks, which start on Monday.
  await expect.poll(dayName).toMatch(/^(Mon|Thu)$/i);
  await setLanguage('fr');
  await expect.poll(dayName).toMatch(/^(lun|jeu)/i);
});

test('makes the small month one tab stop, and moves on to the next month with arrow keys', async () => {
  await setLanguage('en');
  const days = groupConferenceSessionsByDay([nightWatch]);
  const calendar = { slug: 'quay', days, dayKey: days[0]!.key, onSelectDay() {} };
  renderElement(
    <MemoryRouter>
      <ConferenceCalendarView {...calendar} />
    </MemoryRouter>,
  );
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  (button('Next month').element() as HTMLElement).focus();
  await userEvent.keyboard('{Tab}');
  await expect.element(button('Wed, May 7, 2025')).toHaveFocus();
  // Presses the key five times, and 35 days after May 7 is June 11. The grid of May ends on June
  // 8, so the focus gets there only if the month turns.
  await userEvent.keyboard('{ArrowDown>5/}');
  await expect.element(button('Wed, Jun 11, 2025')).toHaveFocus();
  await userEvent.keyboard('{Tab}');
  // A single Tab leaves all the days behind and reaches the filters.
  await expect.element(page.getByRole('checkbox').first()).toHaveFocus();
});
