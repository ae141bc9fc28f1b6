import { MemoryRouter, useLocation } from 'react-router';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { keepToasts } from '#base/testing/keepToasts.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { todosApi } from '#features/personal/todos/api.ts';
import { profileApi } from '#features/profile/api.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import ProfilePage from './page/ProfilePage.tsx';

const button = (name: string | RegExp) => page.getByRole('button', { name });
const goal = { kind: 'one_time', status: 'active' } as const;

/**
 * Shows the address of the router as text, because a MemoryRouter doesn't change the address bar
 * of the browser.
 */
function Address() {
  const { pathname, search } = useLocation();
  return <output aria-label="Address">{pathname + search}</output>;
}

const open = (address: string) =>
  renderElement(
    <ToastProvider>
      <MemoryRouter initialEntries={[address]}>
        <Address />
        <ProfilePage />
      </MemoryRouter>
    </ToastProvider>,
  );

// The order matters: the tokens must be stored before the profile is requested. The store outlives
// a single test, so `force` asks for the profile even if an earlier test has loaded it.
beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn());
  await useProfileStore.getState().loadProfile({ force: true });
});

test('keeps the selected tab in the URL', async () => {
  open('/profile?tab=actions');
  await expect.element(page.getByRole('tab', { selected: true })).toHaveTextContent('Goals');
  await page.getByRole('tab', { name: 'Activity' }).click();
  // Activity is the default tab and has no parameter. The pattern is anchored at both ends, so a
  // leftover “?tab=actions” would fail.
  await expect.element(page.getByLabelText('Address')).toHaveTextContent(/^\/profile$/);
  await page.getByRole('tab', { name: 'People' }).click();
  await expect.element(page.getByLabelText('Address')).toHaveTextContent('?tab=people');
});

test('shows no other content before it is known whether the questionnaire replaces it', async () => {
  // Takes the store back to the time before the answer is known. The held request keeps it there
  // until the release.
  useProfileStore.setState({ onboarding: undefined });
  await service.hold('GET /profile/onboarding');
  open('/profile');
  await expect.element(page.getByRole('tab', { name: 'Activity' })).toBeVisible();
  const more = page.getByText('On your mind');
  // Looks once, after the tabs have appeared. On a page that hasn't been rendered yet, the check
  // would pass without proving anything.
  expect(more.elements()).toHaveLength(0);
  await service.release();
  await expect.element(more).toBeVisible();
});

test('lets the user undo the completion of a goal, unless the goal has changed since', async () => {
  const { goal_id } = await profileApi.createProfileGoal({ ...goal, title: 'Learn to row' });
  // The goal was created past the store, so the profile has to be loaded again before the page can
  // show it.
  await useProfileStore.getState().loadProfile({ force: true });
  open('/profile?tab=actions');
  await button(/^All goals/).click();
  const row = page.getByRole('listitem').filter({ hasText: 'Learn to row' });
  const status = async () => (await profileApi.getProfileGoal(goal_id)).status;

  // The undo button is in a toast, which must stay until the test has clicked it.
  keepToasts();
  await row.getByRole('button', { name: 'Mark as reached' }).click();
  await button('Undo').click();
  await expect.element(page.getByText('Learn to row: Active')).toBeVisible();
  // The text on the page could be right while the service still has the old status, so both are
  // checked.
  expect(await status()).toBe('active');
  // The first toast takes a moment to fade out.
  await expect.element(button('Undo')).not.toBeInTheDocument();

  await row.getByRole('button', { name: 'Mark as reached' }).click();
  await expect.element(button('Undo')).toBeVisible();
  // Changes the goal between its completion and the undo. The undo must then be refused, as it
  // would otherwise overwrite a newer state; the goal stays completed.
  await useProfileStore.getState().updateGoalState(goal_id, { progress_current: 1 });
  await button('Undo').click();
  await expect.element(page.getByText('The goal has changed since')).toBeVisible();
  expect(await status()).toBe('completed');
});

test('accepts only a future time as new deadline, or none', async () => {
  const title = 'Paint the boat';
  // One day has 86,400,000 milliseconds, so the deadline was at this time yesterday.
  const due_at = new Date(Date.now() - 86_400_000).toISOString();
  const { goal_id } = await profileApi.createProfileGoal({ ...goal, title, due_at });
  await useProfileStore.getState().loadProfile({ force: true });
  open('/profile?tab=actions');
  await button('Show them').click();
  const row = page.getByRole('listitem').filter({ hasText: title });
  await row.getByRole('button', { name: 'Change deadline' }).click();
  // Nothing has been changed yet, so there is nothing to save.
  await expect.element(button('Save')).toBeDisabled();
  await page
    .getByRole('dialog')
    .getByText(/^\d\d:\d\d$/)
    .click();
  // The keys below go to whatever has the focus, so the menu must be open before they are pressed.
  await expect.element(page.getByRole('menu')).toBeVisible();
  // Selects midnight, the first time in the menu. It is always over.
  await userEvent.keyboard('{Home}{Enter}');
  // The button can be clicked although the time is over. The reason for the refusal appears after
  // the attempt.
  await button('Save').click();
  await expect.element(page.getByText('Choose a time that is still ahead.')).toBeVisible();
  await button('Clear the deadline').click();
  await button('Save').click();
  await expect.element(page.getByText('Deadline changed')).toBeVisible();
  // A cleared deadline is absent from the goal, not an empty text.
  expect((await profileApi.getProfileGoal(goal_id)).due_at).toBeUndefined();
});

test('keeps a typed title after a failed save, and the progress of the goal when the title is saved', async () => {
  const { goal_id } = await profileApi.createProfileGoal({
    ...goal,
    title: 'Read twelve books',
    progress_current: 3,
    progress_target: 12,
    progress_unit: 'books',
  });
  await useProfileStore.getState().loadProfile({ force: true });
  open('/profile?tab=actions');
  await button(/Read twelve books/).click();
  const title = page.getByRole('textbox', { name: 'Goal' });
  await title.fill('Read a dozen books');
  // The failure is scripted nine times, because a single one would not be enough if the client
  // repeated the request by itself.
  await service.script(`PATCH /profile/goals/${goal_id}`, { status: 503 }, 9);
  await button('Save').click();
  await expect.element(page.getByText('Couldn’t save. Please try again.')).toBeVisible();
  await expect.element(title).toHaveValue('Read a dozen books');
  // Ends the scripted failures. The goal survives this, as the next line reads it to get its
  // current etag.
  await service.reset();
  const { etag } = await profileApi.getProfileGoal(goal_id);
  // Another device moves the progress from 3 to 4 while the form is open, so the form now rests on
  // an old version.
  await profileApi.updateProfileGoalState(goal_id, { progress_current: 4 }, etag!);
  await button('Save').click();
  await expect.element(page.getByText(/changed elsewhere/)).toBeVisible();
  // The first attempt has only reported the change. The second one saves the title on top of the
  // new version.
  await button('Save').click();
  await expect.element(title).not.toBeInTheDocument();
  // The title comes from the form, but the progress must be the 4 of the other device. A 3 would
  // mean that the form had written its old value back.
  await expect
    .poll(() => profileApi.getProfileGoal(goal_id))
    .toMatchObject({
      title: 'Read a dozen books',
      progress_current: 4,
      progress_target: 12,
      progress_unit: 'books',
    });
});

test('lets the user write a new goal while another one is being deleted', async () => {
  await profileApi.createProfileGoal({ ...goal, title: 'Sell the boat' });
  await useProfileStore.getState().loadProfile({ force: true });
  open('/profile?tab=actions');
  await button(/^All goals/).click();
  const row = page.getByRole('listitem').filter({ hasText: 'Sell the boat' });
  await row.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  // Held before the deletion is confirmed, so that it is still running while the new goal is
  // written.
  await service.hold('DELETE /profile/goals/*');
  // Searched inside the dialog, so that a button of the same name elsewhere on the page can't be
  // hit.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await button('New goal').click();
  await expect.element(page.getByRole('textbox', { name: 'Goal' })).toHaveFocus();
  // Typed with the keyboard instead of `fill`, so the text arrives only if the form really has the
  // focus.
  await userEvent.keyboard('Buy a bigger one');
  await service.release();
  // The row disappears while the form is open. Neither the form nor its text may be lost with it.
  await expect.element(row).not.toBeInTheDocument();
  await button('Save').click();
  await expect.element(page.getByText('Buy a bigger one')).toBeVisible();
});

test('creates a goal again if another device deletes it while its form is open', async () => {
  const { goal_id, etag } = await profileApi.createProfileGoal({ ...goal, title: 'Mend the sail' });
  await useProfileStore.getState().loadProfile({ force: true });
  open('/profile?tab=actions');
  await button(/Mend the sail/).click();
  const title = page.getByRole('textbox', { name: 'Goal' });
  await title.fill('Mend both sails');
  // The etag from the creation is still valid here, because the form has not saved anything yet.
  await profileApi.deleteProfileGoal(goal_id, etag!);
  await button('Save').click();
  await expect.element(page.getByText(/just been changed elsewhere/)).toBeVisible();
  // The first attempt tells the user about the change. The second one can't update the deleted
  // goal, so it creates one with the typed title.
  await button('Save').click();
  await expect.element(title).not.toBeInTheDocument();
  await expect.element(button(/Mend both sails/)).toBeVisible();
});

// Each row has the tab, the button that opens a form, and the name of its text field.
test.each([
  ['actions', 'New goal', 'Goal'],
  ['actions', 'New to-do', 'To-do'],
  ['people', 'Add', 'Name'],
])(
  '%s, %s: offers the written text after the user has left the page',
  async (tab, opener, field) => {
    open(`/profile?tab=${tab}`);
    await button(opener).click();
    await page.getByRole('textbox', { name: field }).fill('Before I forget');
    // Stands for leaving the page: this tree has no ProfilePage, but it has a ToastProvider in
    // which the unsaved text can be offered.
    renderElement(
      <ToastProvider>
        <MemoryRouter />
      </ToastProvider>,
    );
    await expect.element(page.getByText('What you wrote hasn’t been saved')).toBeVisible();
    await expect.element(button('Copy')).toBeVisible();
  },
);

test('keeps the state of the goal list while another tab is shown', async () => {
  open('/profile?tab=actions');
  await button(/^All goals/).click();
  const paused = page.getByRole('tab', { name: 'Paused' });
  await paused.click();
  await page.getByRole('tab', { name: 'People' }).click();
  await page.getByRole('tab', { name: 'Goals' }).click();
  // A locator searches again at each use, so this finds the tab even if the list has been rendered
  // anew in the meantime.
  await expect.element(paused).toHaveAttribute('aria-selected', 'true');
});

test('opens no portrait if the user has switched to another tab in the meantime', async () => {
  useProfileStore.setState({ onboarding: undefined });
  // The first request fails, so the click on the portrait button has to load the state again.
  await service.script('GET /profile/onboarding', { status: 400 });
  open('/profile?tab=people');
  await expect.element(button('Share my portrait')).toBeEnabled();
  // Without this wait, the hold below could catch the first request instead of the one that the
  // click sends.
  await expect.poll(() => useProfileStore.getState().onboardingError).toBeDefined();
  await service.hold('GET /profile/onboarding');
  await button('Share my portrait').click();
  // Leaves the tab while the click still waits for its answer.
  await page.getByRole('tab', { name: 'Goals' }).click();
  await service.release();
  // The answer must have arrived before the next check, as there is no dialog during the wait in
  // any case.
  await expect.poll(() => useProfileStore.getState().onboarding).toBeDefined();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('offers the name of a person who could not be saved after the user has switched to another tab', async () => {
  open('/profile?tab=people');
  await button('Add').click();
  await page.getByRole('textbox', { name: 'Name' }).fill('Tamsin');
  // The response is held back and then fails, which gives the user time to switch tabs while the
  // person is being saved.
  await service.script('POST /profile/relations', { held: true, status: 400 });
  await userEvent.keyboard('{Enter}');
  await page.getByRole('tab', { name: 'Goals' }).click();
  await service.release();
  // The form is gone with its tab, so the name has to be offered outside of it, and without
  // opening a dialog over the goals.
  await expect.element(page.getByText('Tamsin')).toBeVisible();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('shows an error if it is unknown whether the questionnaire is completed', async () => {
  useProfileStore.setState({ onboarding: undefined });
  // One failure is for the request of the page, the other for the request of the first click.
  await service.script('GET /profile/onboarding', { status: 400 }, 2);
  open('/profile?tab=people');
  await expect.poll(() => useProfileStore.getState().onboardingError).toBeDefined();
  await button('Share my portrait').click();
  await expect.element(page.getByText('Couldn’t load')).toBeVisible();
  // After an error, nothing is known about the portrait, so the page must not claim that it isn't
  // ready.
  await expect.element(page.getByText('Your portrait isn’t ready yet')).not.toBeInTheDocument();
  // Both failures are used up, so this click gets an answer and opens the dialog.
  await button('Share my portrait').click();
  await expect.element(page.getByRole('dialog')).toBeVisible();
});

test('creates, completes and reopens a todo', async () => {
  open('/profile?tab=actions');
  await button('New to-do').click();
  const title = page.getByRole('textbox', { name: 'To-do' });
  // A title of spaces counts as empty. The spaces around the next title are dropped, as the names
  // of the buttons below show.
  await title.fill('   ');
  await expect.element(button('Save')).toBeDisabled();
  await title.fill(' Call the harbour ');
  await userEvent.keyboard('{Enter}');
  keepToasts();
  await button('Mark “Call the harbour” as done').click();
  await button(/^Done \(/).click();
  await expect.element(button('Mark “Call the harbour” as to do')).toBeVisible();
  await button('Undo').click();
  await button('Mark “Call the harbour” as done').click();
  await expect
    .poll(async () => (await todosApi.listTodos({ status: 'completed' })).items)
    .toContainEqual(expect.objectContaining({ title: 'Call the harbour' }));
});

test('keeps completed todos in the list until the last change is over, so that the next one does not move away', async () => {
  for (const title of ['Rinse the sails', 'Coil the ropes']) await todosApi.createTodo({ title });
  open('/profile?tab=actions');
  await service.hold('PUT /todos/*');
  await button('Mark “Coil the ropes” as done').click();
  await button('Mark “Rinse the sails” as done').click();
  const completed = button('Mark “Rinse the sails” as to do');
  await expect.element(completed).toBeVisible();
  // A single completed todo disappears sooner.
  await new Promise((resolve) => setTimeout(resolve, 2500));
  expect(completed.query()).not.toBeNull();
  await service.release();
  await expect.element(completed).not.toBeInTheDocument();
});

test('stores each todo as written while the ones before it are still being saved', async () => {
  const titles = ['Buy milk', 'Call Ann', 'Mend the net'];
  await service.script('POST /todos', { held: true }, titles.length);
  open('/profile?tab=actions');
  const opener = button('New to-do');
  await opener.click();
  await expect.element(page.getByRole('textbox', { name: 'To-do' })).toHaveFocus();
  for (const title of titles) {
    // Enter saves the form, which gives the focus back to the opener. The next Enter opens a new
    // form there. After the third title, an empty form remains open.
    await userEvent.keyboard(`${title}{Enter}`);
    await expect.element(opener).toHaveFocus();
    await userEvent.keyboard('{Enter}');
  }
  await service.release();
  await expect
    .poll(async () => (await todosApi.listTodos()).items.map(({ title }) => title))
    .toEqual(expect.arrayContaining(titles));
});

test('does not open the form of a todo that is being saved, but leaves the focus on its button', async () => {
  await todosApi.createTodo({ title: 'Oil the lock' });
  await usePersonalizationStore.getState().loadTodos({ status: 'pending' }, { reset: true });
  open('/profile?tab=actions');
  await button('Edit Oil the lock').click();
  const details = page.getByRole('textbox', { name: 'Details' });
  await details.fill('And the key');
  await service.hold('PUT /todos/*');
  await button('Save').click();
  const pencil = button('Edit Oil the lock');
  // The form closes before the save has finished, and the focus returns to the button that opened
  // it.
  await expect.element(pencil).toHaveFocus();
  // The save is still held, so this key must do nothing. After the release, the same key opens the
  // form with the saved details.
  await userEvent.keyboard('{Enter}');
  await expect.element(details).not.toBeInTheDocument();
  await service.release();
  await expect.element(pencil).toBeEnabled();
  await userEvent.keyboard('{Enter}');
  await expect.element(details).toHaveValue('And the key');
});

test('moves the focus to the next todo after a deletion', async () => {
  const yesterday = Date.now() - 86_400_000;
  const [first, second] = [`Sweep ${yesterday}`, `Wipe ${yesterday}`];
  for (const [index, title] of [first, second].entries())
    await todosApi.createTodo({ title, due_at: new Date(yesterday + index).toISOString() });
  open('/profile?tab=actions');
  await button(`Delete ${first}`).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(button(`Mark “${second}” as done`)).toHaveFocus();
});

test('shows a todo from another device when the user returns to the tab', async () => {
  open('/profile?tab=actions');
  await expect.element(button('New to-do')).toBeVisible();
  await expect.element(page.getByText(/^Open: \d/)).toBeVisible();
  await page.getByRole('tab', { name: 'People' }).click();
  await todosApi.createTodo({ title: 'Oil the lathe', due_at: '2026-01-01T09:00:00Z' });
  await page.getByRole('tab', { name: 'Goals and to-dos' }).click();
  await expect.element(page.getByText('Oil the lathe')).toBeVisible();
});

test('creates a todo again if another device has deleted it while it was edited', async () => {
  const { todo_id, etag } = await todosApi.createTodo({ title: 'Oil the hinges' });
  await usePersonalizationStore.getState().loadTodos({ status: 'pending' }, { reset: true });
  open('/profile?tab=actions');
  await button('Edit Oil the hinges').click();
  await page.getByRole('textbox', { name: 'Details' }).fill('All nine of them');
  await todosApi.deleteTodo(todo_id, etag);
  await button('Save').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await button('Save').click();
  await expect.element(button('Save')).not.toBeInTheDocument();
  await expect.element(page.getByText('All nine of them')).toBeVisible();
});

test('merges changes to a todo from two devices', async () => {
  const { todo_id, etag } = await todosApi.createTodo({ title: 'Oil the bolts' });
  const store = usePersonalizationStore.getState();
  await store.loadTodos({ status: 'pending' }, { reset: true });
  open('/profile?tab=actions');
  await button('Edit Oil the bolts').click();
  const title = page.getByRole('textbox', { name: 'To-do' });
  await title.fill('Oil the gate');
  // Changes both fields elsewhere, while the user has changed only the title.
  await todosApi.updateTodo(todo_id, { title: 'Buy oil', content: 'Linseed' }, etag);
  await store.refreshTodos();
  // The user hasn't touched the details, so they take the new text. The title was changed on both
  // sides: it keeps the user's words, and the message points out the conflict.
  await expect.element(page.getByRole('textbox', { name: 'Details' })).toHaveValue('Linseed');
  await expect.element(title).toHaveValue('Oil the gate');
  await expect.element(page.getByText('This was changed elsewhere, too')).toBeVisible();
  await button('Save').click();
  await expect.element(title).not.toBeInTheDocument();
  await expect
    .poll(() => todosApi.getTodo(todo_id))
    .toMatchObject({
      title: 'Oil the gate',
      content: 'Linseed',
    });
});

test('creates another todo if the user writes the same text in a new form, even after a lost response', async () => {
  open('/profile?tab=actions');
  const write = async () => {
    await button('New to-do').click();
    await page.getByRole('textbox', { name: 'To-do' }).fill('Wax the oars');
    await button('Save').click();
  };
  await service.script('POST /todos', { drop: 'answer' }, 99);
  await write();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await service.reset();
  const { items } = await todosApi.listTodos();
  const { todo_id, etag } = items.find(({ title }) => title === 'Wax the oars')!;
  await todosApi.deleteTodo(todo_id, etag);
  // Closes the first form. Saving again there would repeat the same submission, whereas the next
  // form is a new one.
  await button('Cancel').click();
  await expect.element(button('Save')).not.toBeInTheDocument();
  await write();
  await expect.element(button('Mark “Wax the oars” as done')).toBeVisible();
  const titles = (await todosApi.listTodos()).items.map(({ title }) => title);
  expect(titles).toContain('Wax the oars');
});

test('loads the profile again after an error, and keeps showing it if a later request fails', async () => {
  // Without a profile in the store, the page has nothing to show but the error.
  useProfileStore.setState({ profile: undefined });
  await service.script('GET /profile', { status: 400 });
  open('/profile?tab=actions');
  await button(/Couldn’t load/).click();
  await expect.element(page.getByRole('tab', { name: 'People' })).toBeVisible();
  // This time a profile is present, so the failure must add an alert and leave the tabs in place.
  await service.script('GET /profile', { status: 400 });
  await useProfileStore.getState().loadProfile({ force: true });
  await expect.element(page.getByRole('alert')).toHaveTextContent('Couldn’t load');
  await expect.element(page.getByRole('tab', { name: 'People' })).toBeVisible();

  // Only the date is replaced and set 30 seconds ahead. Real timers go on, as the waiting
  // expectations need them.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 30_000 });
  // Registered at once, so that the clock is put back even if an expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  window.dispatchEvent(new Event('focus'));
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});
