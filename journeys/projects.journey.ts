/*
 * Tests projects from creation and membership to files and recordings. Two users meet in the first
 * test, a simulated desktop shell supplies a folder in the second, and the last two start
 * recordings while requests for the project fail or are held back. The tests that record share the
 * tone microphone set for the file, and steer the recorder through RecordingUser. Where a failure
 * is staged, it is set up before the click that meets it and removed before the step that must
 * succeed.
 */
import type { DesktopDouble } from '../src/hosts/doubles/desktop.ts';
import { installHost } from './support/hosts.ts';
import { RecordingUser, recordedTitle } from './support/recordingUser.ts';
import { expect, test } from './support/service.ts';
import { toneMicrophone } from './support/tones.ts';

// At the top level, this applies to every test in the file.
test.use(toneMicrophone);

test('a user can create a project, which another user can join through a link and leave', async ({
  page,
  service,
  openDevice,
}) => {
  await service.signIn(page);
  await page.goto('/projects');
  const main = page.locator('main');
  await main.getByRole('button', { name: 'New project' }).click();
  await page.getByRole('textbox', { name: 'Name' }).fill('Harbour fair');
  await page.getByRole('button', { name: 'Create', exact: true }).click();
  await page.getByRole('button', { name: 'Project menu' }).click();
  await page.getByRole('menuitem', { name: 'Members' }).click();
  await page.getByRole('button', { name: 'Create link' }).click();
  await page.getByRole('button', { name: 'Copy link' }).click();
  await expect(page.getByText('Link copied')).toBeVisible();
  // Reads the address from the page itself, so the test doesn't depend on access to the clipboard.
  const link = await page.getByText('/project-invitations/').textContent();
  await page.keyboard.press('Escape');

  // The second user gets a page and a session of their own, while the first stays signed in.
  const guest = await openDevice();
  const tokens = await service.newSession('new@example.com');
  await service.completeOnboarding(tokens);
  await service.open(guest, tokens);
  await guest.goto(link!);
  await guest.getByRole('button', { name: 'Join' }).click();
  await expect(guest.getByText('No recordings yet')).toBeVisible();

  await page.reload();
  // Both words must be in the same list item. The locator is evaluated anew at each use, so it
  // serves first to find the member and later to show that the member is gone.
  const member = page
    .getByRole('listitem')
    .filter({ hasText: 'New' })
    .filter({ hasText: 'Joined' });
  await expect(member.getByRole('combobox')).toHaveValue('viewer');
  await guest.getByRole('button', { name: 'Project menu' }).click();
  // A viewer can't record in the project, but can still start a thread in it, as the check of the
  // button below shows.
  await expect(guest.getByRole('menuitem', { name: 'Record in this project' })).toBeDisabled();
  await guest.getByRole('menuitem', { name: 'Members' }).click();
  const newThread = guest.getByRole('button', { name: 'New thread in this project' });
  await expect(newThread).toBeVisible();
  // Kept before leaving, because the test returns to this address to check that a former member no
  // longer reaches the project.
  const address = guest.url();
  await guest.getByRole('button', { name: 'Leave project' }).click();
  await guest.getByRole('dialog').getByRole('button', { name: 'Leave project' }).click();
  await expect(guest.getByText('No projects yet')).toBeVisible();
  await guest.goto(address);
  await expect(guest.getByText('Project not found')).toBeVisible();
  await expect(newThread).toBeHidden();
  await page.reload();
  // Wait for the user's own entry first. An empty list that is still loading would also contain no
  // such member.
  await expect(page.getByText('(you)')).toBeVisible();
  await expect(member).toHaveCount(0);
});

test('a folder can become a project, whose files can be synced and read beside a thread', async ({
  page,
  service,
}) => {
  // The shell must be in place before the application loads. It also provides the hostDouble that
  // the steps below use inside the page.
  await installHost(page, 'installDesktopShell', { disk: 'journey.disk' });
  await service.signIn(page);
  await page.goto('/projects');
  await page.evaluate(() => {
    const { hostDouble } = window as unknown as { hostDouble: DesktopDouble };
    // Sets the folder that the dialog will return. Its two files, one of them in a subfolder, are
    // the “Files: 2” expected after the sync.
    hostDouble.folders.choose('Harbour fair', {
      'Plan.md': '# Two stages',
      'Stalls/List.txt': 'Fish',
    });
  });
  const main = page.locator('main');
  const add = main.getByRole('button', { name: 'Add a folder from this computer' });
  // The first folder dialog never returns a result. The second click must still work.
  await page.evaluate(() => {
    const { Workspace } = (window as unknown as { hostDouble: DesktopDouble }).hostDouble.plugins;
    // Keeps the real method. The replacement puts it back at the first call and returns a promise
    // that never settles, so the first click hangs and the second reaches the real method.
    const { pick } = Workspace!;
    Workspace!.pick = () => {
      Workspace!.pick = pick;
      return new Promise(() => {});
    };
  });
  await add.click();
  await add.click();
  await expect(page.getByText('Start in “Harbour fair”')).toBeVisible();
  await page.getByRole('button', { name: 'Project menu' }).click();
  await page.getByRole('menuitem', { name: 'Files' }).click();
  await page.getByRole('button', { name: 'Sync', exact: true }).click();
  await expect(page.getByRole('dialog')).toContainText('Give the files of “Harbour fair” to all');
  // The focus starts on “Cancel”, so pressing Enter straight away doesn't give the files to
  // everybody.
  await expect(page.getByRole('button', { name: 'Cancel' })).toBeFocused();
  await page.getByRole('button', { name: 'Give to everybody' }).click();
  await expect(page.getByText('Files: 2')).toBeVisible();

  await page.getByRole('tab', { name: 'Cloud save' }).click();
  await main.getByRole('button', { name: 'Stalls' }).click();
  await main.getByRole('button', { name: 'List.txt' }).click();
  await expect(main.getByText('Fish')).toBeVisible();

  await main.getByRole('link', { name: 'Harbour fair' }).click();
  await page.getByRole('button', { name: 'Show the files of Harbour fair' }).click();
  await page.getByRole('button', { name: 'Plan.md' }).click();
  await expect(page.getByRole('heading', { name: 'Two stages' })).toBeVisible();
  // The thread must still be on the page while the file is open beside it.
  await expect(page.getByText('Start in “Harbour fair”')).toBeVisible();
});

test('a recording that was started in a project is added to the project when the network is back', async ({
  page,
  service,
}) => {
  // Recording takes real time.
  test.slow();
  await service.signIn(page);
  await page.goto('/projects/sample-mill-lane/meetings');
  await expect(page.getByText('No recordings yet')).toBeVisible();
  const record = async () => {
    await page.getByRole('button', { name: 'Project menu' }).click();
    await page.getByRole('menuitem', { name: 'Record in this project' }).click();
  };
  // Up to nine requests fail, so that repeated attempts by the page don't succeed before the
  // message is checked. The reset below removes the failures that are left.
  await service.script('GET /projects/sample-mill-lane', { status: 503 }, 9);
  await record();
  await expect(page.getByText('Recording is unavailable in this project')).toBeVisible();
  await service.reset();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Project · Mill Lane workshop')).toBeVisible();
  // Returns to the project's page, whose menu the second call of record needs.
  await page.goBack();

  // Blocks just the request that links a recording to the project. Everything else still reaches
  // the service, so the recording itself can go on.
  await page.route('**/moments:link', (route) => route.abort());
  await record();
  await page.getByRole('button', { name: 'Continue to recording' }).click();
  const recorder = new RecordingUser(page);
  await recorder.untilTranscribed();
  await expect(page.getByText('isn’t in “Mill Lane workshop” yet')).toBeVisible();
  // The address no longer contains the project, so the next recording on this page won't be added to it.
  await expect(page).toHaveURL((address) => address.search === '');
  // Reloads in the middle of the recording. The address no longer names the project, so the name
  // expected below has to come from what was kept with the recording.
  await page.reload();
  await page.getByRole('button', { name: 'Continue recording' }).click();
  await recorder.reach(5);
  await expect(page.getByText('Project · Mill Lane workshop')).toBeVisible();
  await recorder.stop();
  // The block ends after the recording has stopped, so the link has to be made afterwards.
  await page.unroute('**/moments:link');
  // The test can't see when the link is made. It therefore loads the list again and again until
  // the recording is there.
  await expect(async () => {
    await page.goto('/projects/sample-mill-lane/meetings');
    await expect(page.getByRole('main').getByText(recordedTitle)).toBeVisible();
  }).toPass();
});

test("a recording doesn't start if the user has left the page before the project was loaded", async ({
  page,
  service,
}) => {
  await service.signIn(page);
  await page.goto('/projects/sample-mill-lane/meetings');
  await expect(page.getByText('No recordings yet')).toBeVisible();
  // Held only after the project's page has loaded, so that the recorder opens without the project
  // it is waiting for.
  await service.hold('GET /projects/sample-mill-lane');
  await page.getByRole('button', { name: 'Project menu' }).click();
  await page.getByRole('menuitem', { name: 'Record in this project' }).click();
  const recorder = new RecordingUser(page);
  await expect(recorder.startButton).toBeVisible();
  await page.getByRole('link', { name: 'All recordings' }).click();
  // The address changes before the page does, so wait until the button is gone.
  await expect(recorder.startButton).toBeHidden();
  // The project now arrives after the user has left, which is the moment when a recording could
  // start by mistake.
  await service.release();
  await page.goBack();
  await expect(page.getByText('Project · Mill Lane workshop')).toBeVisible();
  await expect(recorder.startButton).toBeEnabled();
  // The first recording in a browser opens this guide. If the guide is hidden, no recording was started.
  await expect(page.getByRole('button', { name: 'Continue to recording' })).toBeHidden();
  // Recording must still work when the user asks for it.
  await recorder.start();
  await recorder.reach(1);
});
