/*
 * Covers the work of a conference organizer, from an unpublished draft to the page that a guest
 * reads, and the cases in which changes could get lost. The first test creates its conference
 * through the API and fills it in the browser, while the following ones use the existing
 * harbour-day conference. They check that simultaneous edits are merged, that a repeated save
 * doesn't create a second venue, and that unsaved text is offered again. The last test goes
 * through the guide, whose trial event must not end up among the real ones.
 */
import type { Page } from '@playwright/test';
import { expect, type JourneyService, test } from './support/service.ts';

/** A picture that is ten pixels wide. */
const cover =
  'iVBORw0KGgoAAAANSUhEUgAAAAoAAAAKCAYAAACNMs+9AAAAFUlEQVR42mP8z8BQz0AEYBxVSF+FABJADveWkH6oAAAAAElFTkSuQmCC';

/** Creates an unpublished conference, and opens the page on which its organizer can edit it. */
async function openDraft(page: Page, service: JourneyService) {
  // The page isn't signed in yet, so the request carries a token of its own. The conference must
  // belong to the user who signs in below, because the test looks for it in that user's list.
  const { accessToken } = await service.newSession('sam@example.com');
  const answer = await page.request.post(`${service.address}/api/v1/organizer/conferences`, {
    headers: { Authorization: `Bearer ${accessToken}` },
    data: { slug: 'spring-fair', name: 'Spring fair', timeZone: 'Europe/Paris' },
  });
  // The request API doesn't throw for an error status. Without this check, a refused request would
  // show up only later, as a link that can't be found.
  expect(answer.ok()).toBe(true);
  await service.signIn(page);
  await page.goto('/meetings/manage');
  await page.getByRole('link', { name: 'Spring fair' }).click();
  await page.getByRole('link', { name: 'Manage event' }).click();
}

/**
 * Picks the 12th of the next month in a calendar. `field` is the beginning of the button's name
 * and becomes part of a regular expression, so special characters in it would need escaping.
 */
async function chooseDay(page: Page, field: string) {
  await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
  await page.getByRole('button', { name: 'Next month' }).click();
  // The space and the comma keep other numbers out: "March 12, 2030" matches, but "March 2, 2012"
  // doesn't. Every month has a 12th, so the choice works on any date.
  await page.getByRole('button', { name: / 12, / }).click();
}

test('an organizer can create and publish a programme, which guests can read', async ({
  page,
  service,
  openDevice,
}) => {
  await openDraft(page, service);
  await expect(page.getByText('Only its organizers can see it')).toBeVisible();
  await page.getByRole('button', { name: 'Add venue' }).click();
  await page.getByLabel('Name of the venue').fill('Orangery');
  await page.getByLabel('Publish venue').check();
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();

  // Choosing the venue first is what fills in the venue of the new session, as the check in the
  // editor shows.
  await page
    .getByRole('button', { name: /Orangery/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Add session' }).click();
  const editor = page.getByRole('dialog', { name: 'Add session' });
  await expect(editor.getByLabel('Venue')).toHaveText(/Orangery/);
  await editor.getByLabel('Title', { exact: true }).fill('What bulbs remember');
  await chooseDay(page, 'Starts');
  await editor.getByRole('button', { name: 'Add', exact: true }).click();
  await editor.getByRole('textbox', { name: 'Name' }).fill('Flora Beck');
  await editor.getByRole('button', { name: 'Save' }).click();
  await expect(editor).toBeHidden();
  const tools = page.getByRole('group', { name: 'What bulbs remember' });
  // The session is published separately from the conference, and so is the venue above. The guest
  // has to see both at the end.
  await tools.getByRole('button', { name: 'Publish session' }).click();

  await page.getByRole('button', { name: 'Edit event' }).click();
  const buffer = Buffer.from(cover, 'base64');
  const picture = { name: 'bulbs.png', mimeType: 'image/png', buffer };
  // The file input is addressed directly, and setInputFiles() also works if the input is hidden
  // behind a button. The picture comes from memory, so the test needs no file.
  await page.locator('input[aria-label="Cover"]').setInputFiles(picture);
  // Wait until the picture has been accepted. Saving earlier could store the event without it.
  await expect(page.getByRole('button', { name: 'Remove cover' })).toBeVisible();
  await page.getByRole('button', { name: 'Add guest' }).click();
  // The dialog has several fields with this label. The guest who was just added has the last one.
  await page.getByRole('dialog').getByLabel('Name', { exact: true }).last().fill('Flora Beck');
  // With no text above it, a first line of three hyphens is a rule in Markdown and not the
  // underline of a heading. The guest's page must open with such a description, too.
  await page.getByLabel(/^Description \(Markdown\)/).fill('---\nTwo days of *bulbs*.');
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: 'Publish event' }).click();
  // The button on the page only opens a question. The button with the same name in the dialog
  // confirms it, so the search is limited to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Publish event' }).click();
  await expect(page.getByRole('button', { name: 'Unpublish event' })).toBeVisible();

  const guest = await openDevice();
  await guest.goto(`${service.address}/meetings/spring-fair`);
  const session = guest.getByRole('listitem').filter({ hasText: 'What bulbs remember' });
  await expect(session).toContainText('Flora Beck');
  await expect(session).toContainText('Orangery');
  // The natural width is 0 as long as a picture isn't loaded or can't be decoded. The value 10 is
  // the width of `cover`, so the uploaded picture itself has arrived.
  await expect(guest.locator('.vl-conference-cover')).toHaveJSProperty('naturalWidth', 10);
});

test('two organizers who edit the same session keep both of their changes', async ({
  page,
  service,
  openDevice,
}) => {
  await service.signIn(page);
  const other = await openDevice();
  await service.signIn(other);
  // Both editors are open before either one saves, so both start from the same version of the
  // first session.
  const editors = await Promise.all(
    [page, other].map(async (each) => {
      await each.goto(`${service.address}/meetings/harbour-day/manage`);
      await each.getByRole('button', { name: 'Edit', exact: true }).first().click();
      return each.getByRole('dialog', { name: 'Edit session' });
    }),
  );
  // The mapped array has no fixed length for the compiler. The cast turns it into a pair, so that
  // neither editor can be undefined.
  const [mine, theirs] = editors as [(typeof editors)[0], (typeof editors)[0]];
  // Both change the title, which causes a real conflict. The track is changed only by the other
  // organizer and the text only by this one, so these two can be merged without a question.
  await theirs.getByLabel('Title', { exact: true }).fill('A long walk');
  await theirs.getByLabel('Track', { exact: true }).fill('Feet');
  await mine.getByLabel('Title', { exact: true }).fill('A short walk');
  await mine.getByLabel('About').fill('Bring boots.');
  await theirs.getByRole('button', { name: 'Save' }).click();
  await expect(theirs).toBeHidden();

  await mine.getByRole('button', { name: 'Save' }).click();
  await mine.getByRole('button', { name: 'Bring in their changes' }).click();
  // For the title, the own text stays in the field and the other one is shown next to it. The
  // track is taken over because it wasn't changed here.
  await expect(page.getByText('This was changed elsewhere, too')).toContainText('A long walk');
  await expect(mine.getByLabel('Track', { exact: true })).toHaveValue('Feet');
  await expect(mine.getByLabel('About')).toHaveValue('Bring boots.');
  await mine.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('heading', { name: 'A short walk' })).toBeVisible();
});

test('a venue whose first response was lost is saved only once, and unsaved text is offered again after going back', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/meetings/harbour-day/manage');
  const form = page.getByRole('dialog', { name: 'Add venue' });
  const name = form.getByLabel('Name of the venue');
  const save = form.getByRole('button', { name: 'Save' });
  await page.getByRole('button', { name: 'Add venue' }).click();
  await name.fill('Loft');
  await page.route(
    '**/venues',
    async (route) => {
      // The request reaches the service and the venue is saved, but the page is told that the
      // request failed. `times: 1` lets the second attempt through undisturbed.
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await save.click();
  // The open dialog hides the rest of the page from the accessibility tree, so hidden buttons have
  // to be included. The venue has been saved although its response was lost.
  await expect(page.getByRole('button', { name: /Loft/, includeHidden: true })).not.toHaveCount(0);
  await name.fill('Great attic');
  // The second save has to rename the venue that already exists. If it created another one, "Loft"
  // would still be in the list.
  await save.click();
  await expect(form).toBeHidden();
  await expect(page.getByRole('button', { name: /Great attic/ })).not.toHaveCount(0);
  // This count doesn't include hidden buttons, so it means something only after the dialog has
  // closed. While it was open, the count would be 0 in any case.
  await expect(page.getByRole('button', { name: /Loft/ })).toHaveCount(0);

  await page.getByRole('button', { name: 'Add venue' }).click();
  await name.fill('Cellar');
  // Going back closes the form without saving, and the page then offers the text that was typed.
  await page.goBack();
  await expect(form).toBeHidden();
  await expect(page.getByText('What you wrote hasn’t been saved')).toContainText('Cellar');
});

test('the guide lets a new organizer try out an event without creating a real one', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/meetings/manage');
  await page.getByRole('link', { name: 'Guide' }).click();
  const step = (number: number) =>
    expect(page.getByRole('progressbar', { name: `Step ${number} of 12` })).toBeVisible();
  const next = page.getByRole('button', { name: 'Next', exact: true });
  await next.click();
  await next.click();
  await page.getByLabel('Name of the venue').fill('Garden');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('button', { name: /Garden Sessions: 0/ })).toBeVisible();
  await expect(page.getByLabel('Name of the venue')).toHaveValue('');
  await next.click();
  await next.click();
  await page.getByRole('button', { name: 'Add session' }).click();
  await page.getByRole('button', { name: 'Publish session', exact: true }).click();
  // If the guide opens at step 1, Next leads to 3 after the venue's introduction and to 5 after
  // the venue. Adding and publishing the session bring the other two steps without Next.
  await step(7);
  await page.getByRole('button', { name: 'Publish event', exact: true }).click();
  await page
    .getByRole('dialog')
    .getByRole('button', { name: 'Publish event', exact: true })
    .click();
  await page.getByRole('button', { name: 'Go live' }).first().click();
  // Publishing the event and going live advance the guide by one step each, from 7 to 9.
  await step(9);
  await next.click();
  await page.getByRole('button', { name: 'Start broadcast' }).click();
  await expect(page.getByText('12:48')).toBeVisible();
  await next.click();
  await page.getByRole('button', { name: 'Finish' }).click();
  // The count in the list is that of the real events. The one from the guide must not be added to
  // it.
  await expect(page.getByText('Events: 2')).toBeVisible();
});
