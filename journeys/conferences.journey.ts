/*
 * Follows a guest from the list of events to a live session, through the calendar, and through
 * changes made while a conference page is open. The first two tests work on the sample data as it
 * stands. The last one replaces the service's answers step by step and never reloads, so each new
 * text shows that the page has asked again by itself. Its final reset brings the sample answers
 * back.
 */
import { expect, test } from './support/service.ts';

test('a guest can search for a conference, look at its speakers and its schedule, and open the live session', async ({
  page,
}) => {
  await page.goto('/info');
  await page.getByRole('link', { name: 'Events' }).first().click();
  // Typed key by key, with spaces around it and in capitals, so the search must ignore both. The
  // field itself keeps the text as typed: after a visit to a speaker, it must still hold ' HARBOUR
  // '.
  await page.getByRole('searchbox', { name: 'Search events' }).pressSequentially(' HARBOUR ');
  await expect(page.getByRole('list', { name: 'Events' }).getByRole('listitem')).toHaveCount(1);
  await page.getByRole('link', { name: 'Inge Maas Tide reader' }).click();
  await expect(page.getByRole('heading', { name: 'Inge Maas' })).toBeVisible();
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(page.getByRole('searchbox', { name: 'Search events' })).toHaveValue(' HARBOUR ');

  await page.getByRole('link', { name: 'Open event' }).click();
  await expect(page).toHaveTitle('Harbour Day - Vorlane');
  const schedule = page.getByRole('region', { name: 'Schedule' });
  await schedule.getByRole('button', { name: 'Fish hall' }).click();
  await schedule.getByRole('searchbox').fill('inge');
  await expect(schedule.getByRole('listitem')).toHaveCount(1);
  await schedule.getByRole('link', { name: 'Watch live' }).click();
  await expect(
    page.getByRole('heading', { name: 'What the tide tells the harbour' }),
  ).toBeVisible();

  await page.getByRole('button', { name: 'Event home' }).click();
  // The end of the pattern matters: an address that still had the session's path or a query after
  // harbour-day would not match.
  await expect(page).toHaveURL(/\/meetings\/harbour-day$/);
});

test('the calendar shows a preview of a session, and hides the sessions of unchecked rooms', async ({
  page,
}) => {
  await page.goto('/meetings/harbour-day?view=calendar');
  // Use the session that is live now, because others may be in another week. Around midnight, the calendar shows it on
  // two days.
  const title = 'What the tide tells the harbour';
  const session = page.getByRole('button', { name: title }).first();
  // Press a key instead of clicking. In the night when clocks go back, the next session covers this one.
  const press = () => session.press('Enter');
  await press();
  const peek = page.getByRole('dialog', { name: title });
  await expect(peek).toContainText('Idris Cole');
  await press();
  await expect(peek).toBeHidden();

  // The session takes place in this room, so its entry must disappear with the room and return
  // with it.
  await page.getByRole('checkbox', { name: 'Fish hall' }).uncheck();
  await expect(session).toBeHidden();
  await page.getByRole('checkbox', { name: 'Fish hall' }).check();
  await press();
  await peek.getByRole('link', { name: 'Open session' }).click();
  await expect(page).toHaveURL(/\/meetings\/harbour-day\/sessions\/\d+$/);
});

test('an open conference page updates when organizers change, unpublish or publish the conference', async ({
  page,
  service,
}) => {
  // The search for "tide" stays in force throughout. The old title and the changed one both
  // contain the word, so the session remains in the results when its title changes.
  await page.goto('/meetings/harbour-day?q=tide');
  await expect(page.getByText('What the tide tells the harbour')).toBeVisible();
  const answer = await page.request.get('/api/v1/conferences/harbour-day');
  // Starts from the real answer and changes only the title, so the page gets a complete
  // conference. replaceAll covers every place where the title occurs in the text.
  const changed = (await answer.text()).replaceAll(
    'What the tide tells',
    'What the tide hides from',
  );
  await service.script('GET /conferences/harbour-day', { body: JSON.parse(changed) });
  await expect(page.getByText('What the tide hides from the harbour')).toBeVisible();
  // The page may ask several times before the check is done. With 99 answers of 404, the
  // conference can't return until the reset, which stands for publishing it again.
  await service.script('GET /conferences/harbour-day', { status: 404 }, 99);
  await expect(page.getByText('This event doesn’t exist or isn’t published yet')).toBeVisible();
  await service.reset();
  await expect(page.getByText('What the tide tells the harbour')).toBeVisible();
});
