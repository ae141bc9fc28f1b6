/*
 * Tests what a user can begin from the home page: a note, a link, a recording or an import. Most
 * tests interrupt the work at a chosen moment, by a reload, a closed tab, a lost response or a
 * stopped service, and then check that nothing is lost or saved twice. The order of steps is what
 * creates each situation: requests are held or scripted before the action that sends them, and
 * released only when the page has reached the wanted state. Results are mostly read from the
 * sidebar.
 */
import { devices, type Page } from '@playwright/test';
import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { leftOnDevice, RecordingUser } from './support/recordingUser.ts';
import { expect, patientExpect, test } from './support/service.ts';
import { untilFetchedAhead } from './support/untilFetchedAhead.ts';

/**
 * Limits a search to the sidebar, because the same words can also be on the main part of the page.
 */
const recents = (page: Page) => page.getByRole('complementary', { name: 'Sidebar' });

test('an unsaved note survives a reload and a lost response, and only complete links can be saved', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  const note = page.getByRole('textbox', { name: 'Quick note' });
  await page.getByRole('button', { name: 'Jot something down…' }).click();
  await note.pressSequentially('Ask Mei for the posters');
  await page.reload();
  await expect(note).toHaveText('Ask Mei for the posters');
  // The service saves the note, but its response is lost.
  await service.script('POST /moments', { drop: 'answer' }, 99);
  await note.press('ControlOrMeta+Enter');
  await expect(page.getByText('Connection problem')).toBeVisible();
  // Removes the remaining scripted failures, so that the next attempt gets its answer.
  await service.reset();
  await page.reload();
  // Sends a note that the service has already saved once. The single entry checked below shows
  // that the repetition doesn't create a second one.
  await note.press('ControlOrMeta+Enter');
  await expect(page.getByText('Saved. The summary is on its way.')).toBeVisible();
  await expect(note).toHaveText('');
  await expect(recents(page).getByText('Ask Mei for the posters')).toHaveCount(1);

  await page.getByRole('button', { name: 'Save a link' }).click();
  const sheet = page.getByRole('dialog', { name: 'Save a link' });
  await sheet.getByRole('textbox', { name: 'Link' }).fill('example.com/tides');
  await expect(sheet.getByText('Enter a whole address')).toBeVisible();
  await expect(sheet.getByRole('button', { name: 'Save' })).toBeDisabled();
  await sheet.getByRole('textbox', { name: 'Link' }).fill('https://example.com/tides');
  await sheet.getByRole('button', { name: 'Save' }).click();
  await expect(sheet).toBeHidden();
  await expect(recents(page).getByText('example.com/tides')).toBeVisible();
});

test('without a network, the user can write a note and choose a microphone', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The form and the dialog opened below must already be on the device when the network goes away.
  await untilFetchedAhead(page);
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Jot something down…' }).click();
  await expect(page.getByRole('textbox', { name: 'Quick note' })).toBeFocused();
  await page.getByRole('button', { name: 'Microphone settings' }).click();
  await expect(page.getByRole('dialog', { name: 'Microphone settings' })).toBeVisible();
});

test('on a phone, an unsaved note is there in other tabs, and survives the loss of its tab without its picture', async ({
  openDevice,
  service,
}) => {
  // Takes just the user agent and the window size of the phone, and adds touch by hand.
  const { userAgent, viewport } = devices['iPhone 15'];
  const page = await openDevice({ userAgent, viewport, hasTouch: true });
  await service.signIn(page);
  // A tab in the same context shares its stored data. It is opened before the note is written, so
  // it has to pick up a change made elsewhere.
  const other = await page.context().newPage();
  await other.goto(service.address);
  const otherNote = other.getByRole('button', { name: 'Jot something down…' });
  await expect(otherNote).toBeVisible();
  await page.bringToFront();
  await page.getByRole('button', { name: 'Jot something down…' }).click();
  await page.getByRole('textbox', { name: 'Quick note' }).pressSequentially('The new poster');
  // The content isn't a real picture. The test looks only for its file name.
  const picture = { name: 'poster.png', mimeType: 'image/png', buffer: Buffer.from('picture') };
  const chooser = page.getByLabel('Quick note').locator('input[type=file]');
  // An iPhone converts its pictures to JPEG only for fields that don't accept HEIC.
  await expect(chooser).not.toHaveAttribute('accept', /heic/);
  await chooser.setInputFiles(picture);
  await expect(page.getByText('poster.png')).toBeVisible();
  // The draft is stored after a short pause.
  await page.waitForFunction(() => localStorage.getItem('vorlane.ui2.noteDraft.1'));
  await other.bringToFront();
  await otherNote.click();
  await expect(other.getByRole('textbox', { name: 'Quick note' })).toHaveText('The new poster');
  const next = await page.context().newPage();
  // With its tab closed, the note can come only from the stored draft, which holds the text but
  // not the picture.
  await page.close();
  await next.goto(service.address);
  await expect(next.getByRole('textbox', { name: 'Quick note' })).toHaveText('The new poster');
  await expect(next.getByText('poster.png')).toBeHidden();
});

test('an interrupted recording can be followed on another device, and finished on the next visit', async ({
  page,
  openDevice,
  service,
}) => {
  // Recording runs in real time, and slow() triples the time the test may take.
  test.slow();
  await service.signIn(page);
  await page.getByRole('main').getByRole('button', { name: 'Start recording' }).click();
  await page.getByRole('button', { name: 'Continue to recording' }).click();
  await expect(
    page
      .getByRole('main')
      .getByText(/sample/)
      .first(),
  ).toBeVisible();

  // A second device with the same account. It must show the running recording and also tell the
  // user where it is being made.
  const other = await openDevice({ viewport: { width: 390, height: 844 } });
  await service.signIn(other);
  await expect(other.getByRole('heading', { name: /^Recording · / })).toBeVisible();
  await other.getByRole('button', { name: 'Back' }).click();
  await expect(other.getByText('You are recording on another device')).toBeVisible();
  await other.context().close();

  // Leaves the application without stopping the recording, which is the interruption that the next
  // visit has to notice.
  await page.goto('about:blank');
  await page.goto(service.address);
  // The title may name an interruption or a pause, and either is accepted.
  const offer = page.getByRole('dialog', { name: /Your recording was interrupted|paused/ });
  await offer.getByRole('button', { name: 'Finish it' }).click();
  await expect(page.getByText('The recording is being saved')).toBeVisible();
  await expect(offer).toBeHidden();
});

test('a note keeps its text while the account is loaded several times', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  // The answers are used in order: two failures, then a success that takes two seconds.
  await service.script('GET /users/me', { status: 503 }, 2);
  await service.script('GET /users/me', { delayMs: 2000 });
  // Set up before the reload, and limited to a successful answer, so the two failures don't end
  // the wait.
  const account = page.waitForResponse(
    (answer) => answer.url().endsWith('/users/me') && answer.ok(),
    // No timeout: the response arrives while the test types, which may take long.
    { timeout: 0 },
  );
  await page.reload();
  await page.getByRole('button', { name: 'Jot something down…' }).click();
  const note = page.getByRole('textbox', { name: 'Quick note' });
  // 25 characters at 200 ms each take about five seconds, so that the answers for the account
  // arrive while the user is typing.
  await note.pressSequentially('Call Agnes about the mill', { delay: 200 });
  await account;
  // The greeting depends on the time of day.
  await expect(page.getByText(/^\D+, Sam$/)).toBeVisible();
  await expect(note).toHaveText('Call Agnes about the mill');
});

test('in a low window, a note can be saved while the page shows words that were not saved', async ({
  page,
  service,
}) => {
  await page.setViewportSize({ width: 1366, height: 641 });
  await service.signIn(page);
  // Leave the application first, because it may still be about to show such words.
  await page.goto('/favicon.svg');
  // The icon has the same origin as the application, so this writes to the storage that the
  // application reads at its next load.
  await page.evaluate(() => {
    const unsaved = { place: { kind: 'goal' }, words: 'Row to the island' };
    localStorage.setItem('vorlane.unsavedWords.1.visit.goal', JSON.stringify(unsaved));
  });
  await page.goto('/');
  await expect(page.getByText('What you wrote hasn’t been saved')).toBeVisible();
  await page.getByRole('button', { name: 'Jot something down…' }).click();
  await page.getByRole('textbox', { name: 'Quick note' }).pressSequentially('Buy new oars');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(recents(page).getByText('Buy new oars')).toBeVisible();
});

test('a recording can start while a note is still being saved', async ({ page, service }) => {
  await service.signIn(page);
  await page.getByRole('button', { name: 'Jot something down…' }).click();
  const note = page.getByRole('textbox', { name: 'Quick note' });
  await note.pressSequentially('Call Agnes');
  // Keeps the note unsaved until the recording has run for a while. It must be held before the
  // shortcut sends it.
  await service.hold('POST /moments');
  await note.press('ControlOrMeta+Enter');
  const recorder = new RecordingUser(page);
  await recorder.start();
  await recorder.reach(1);
  await service.release();
  await expect(page.getByText('Saved. The summary is on its way.')).toBeVisible();
  await recorder.stop();
  // The note must be there once, although a recording was started and stopped around its saving.
  await expect(recents(page).getByText('Call Agnes')).toHaveCount(1);
  await expect(page.getByText('Jot something down…')).toBeVisible();
});

test('an import whose page was closed continues in the next page', async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  // 96,000 zero bytes, which is silence, become a valid sound file without a fixture on disk.
  const sound = new Blob([new Uint8Array(96_000)]);
  const buffer = Buffer.from(await encodePcmWav([sound], 48_000).arrayBuffer());
  const chooser = page.locator('input[type=file][accept*=audio]').first();
  await chooser.setInputFiles({ name: 'Old interview.wav', mimeType: 'audio/wav', buffer });
  // Held before the import starts, so the upload can't finish in the first page.
  await service.hold('POST /objects/');
  await page.getByRole('button', { name: 'Start import' }).click();
  // The page may be closed only when the import is recorded in local storage. Before that, the
  // next page would have nothing to continue.
  await expect
    .poll(() => page.evaluate(() => localStorage['vorlane.recording-recovery.jobs.v2']))
    .toBeTruthy();
  await page.close();
  // Released after the page is closed, so it is left to the next page to finish the import.
  await service.release();

  const next = await context.newPage();
  await next.goto(service.address);
  await patientExpect(recents(next).getByText('Old interview')).toBeVisible();
});

test('an import whose page is closed while its moment is being created results in one moment with a transcript', async ({
  page,
  context,
  service,
}) => {
  await service.signIn(page);
  const chooser = page.locator('input[type=file][accept*=audio]').first();
  await chooser.setInputFiles('service/upload/files/browser.webm');
  await service.hold('POST /objects/');
  // Resolves when the service has answered the request that creates the moment. The test can then
  // close the page between that event and the page learning of it.
  const made = new Promise<void>((resolve) => {
    void page.route('**/api/v1/moments', async (route) => {
      // Requests with other methods, such as those that read the list, pass through unchanged.
      if (route.request().method() !== 'POST') return route.continue();
      // The response never reaches the page.
      await route.fetch();
      resolve();
    });
  });
  await page.getByRole('button', { name: 'Start import' }).click();
  // Waits until the import is stored on the device, since the next page can find it only there.
  await expect.poll(() => leftOnDevice(page)).toBeGreaterThan(0);
  // Open the next page now, so that it knows of the import before the moment is created.
  const next = await context.newPage();
  await next.goto(service.address);
  await next.waitForLoadState('networkidle');
  await service.release();
  // Closing earlier could stop the request before the moment exists, which would be a different
  // case.
  await made;
  await page.close();

  const moment = recents(next).getByRole('link', { name: /browser/ });
  await moment.click();
  await next.getByText('Transcript', { exact: true }).click();
  await patientExpect(next.getByText('This is a sample conversation.').last()).toBeVisible();
  // Checked last, after the transcript has appeared, so that a second moment made by the continued
  // import would be noticed.
  await expect(moment).toHaveCount(1);
});

test('if the form for notes fails to load, the user can try again on the same page', async ({
  page,
  service,
}) => {
  // Blocks the form's code before signing in, so that it can't be fetched ahead of the click
  // either.
  await page.route(/NoteComposer/, (route) => route.abort());
  await service.signIn(page);
  const noteButton = page.getByRole('button', { name: 'Jot something down…' });
  await expect(noteButton).toBeVisible();
  // The service is stopped as well, so the click meets a real loss of connection and not just the
  // blocked request.
  await service.stop();
  await noteButton.click();
  const retryButton = page.getByRole('button', { name: 'Couldn’t load' });
  await expect(retryButton).toBeVisible();

  // Both obstacles have to be gone before the retry. The page isn't reloaded in between, so it
  // must be able to ask for the form a second time.
  await service.start();
  await page.unroute(/NoteComposer/);
  await retryButton.click();
  await expect(page.getByRole('textbox', { name: 'Quick note' })).toBeVisible();
});
