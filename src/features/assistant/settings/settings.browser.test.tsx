/*
 * Tests the memory, routines and skills tabs in a real browser against a test service. A test
 * usually prepares data through `assistantApi`, renders a tab with `show` and then acts as the
 * user. Calls to the API after rendering stand for changes on another device, because the tab
 * doesn't learn of them by itself. `service.script` prepares an answer, while holding and
 * releasing requests keeps them in flight long enough to act in between. The last test drives the
 * store directly and renders nothing.
 */
import { service } from '#base/testing/service.ts';
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { chatSessionsApi } from '../chat/api.ts';
import { assistantApi } from './api.ts';
import { useAssistantStore } from './assistantStore.ts';
import { MemoryTab } from './memory/MemoryTab.tsx';
import { RoutinesTab } from './routines/RoutinesTab.tsx';
import { SkillsTab } from './skills/SkillsTab.tsx';

/**
 * The tabs need both wrappers: links such as "View result" need a router, and the actions report
 * through toasts.
 */
const show = (tab: ReactNode) =>
  renderElement(
    <MemoryRouter>
      <ToastProvider>{tab}</ToastProvider>
    </MemoryRouter>,
  );
/**
 * The name must match exactly, because "Delete" would otherwise also find "Delete Ebb", and "Edit"
 * would find "Edit Tides".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByRole('textbox', { name });

// The session comes first, since the tests call the API themselves before any tab is rendered.
beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

/**
 * Replaces the whole memory by the given texts and returns its newest state, whose version and
 * entry ids the tests go on to use.
 */
async function remember(...texts: string[]) {
  let memory = await assistantApi.getAssistantMemory();
  // The loop walks through the entries of the first response, although `memory` is reassigned
  // inside. Each write needs the version that the previous one returned, so the requests can't run
  // in parallel.
  for (const { entry_id } of memory.entries)
    memory = await assistantApi.deleteAssistantMemoryEntry(memory.version, entry_id);
  for (const text of texts)
    memory = await assistantApi.saveAssistantMemoryEntry(memory.version, text);
  return memory;
}

test('stops deleting all memory entries at the first failure, and shows the remaining ones', async () => {
  const { entries } = await remember('Short answers', 'Lives in Mill Lane', 'Sails');
  // The second of three deletions fails. The first entry is then gone, and "Sails" remains because
  // the third deletion is never attempted.
  await service.script(`DELETE /assistant/memory/entries/${entries[1]!.entry_id}`, { status: 400 });
  show(<MemoryTab />);
  await button('Forget everything').click();
  // The button in the tab and the one that confirms have the same name, so this one is looked up
  // inside the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Forget everything' }).click();
  await expect.element(page.getByText('Couldn’t delete')).toBeVisible();
  await expect.element(page.getByText('Short answers')).not.toBeInTheDocument();
  await expect.element(page.getByText('Sails')).toBeVisible();
});

test('reloads the memory after a change elsewhere, and keeps the typed text', async () => {
  await remember();
  show(<MemoryTab />);
  await field('Something to remember').fill('Mine');
  // Moves the version on behind the tab's back, so the next "Add" is sent with an outdated one.
  await remember('Theirs');
  await button('Add').click();
  await expect.element(page.getByText('Theirs')).toBeVisible();
  // The first attempt saved nothing, but the typed text must survive it.
  await expect.element(field('Something to remember')).toHaveValue('Mine');
  // The tab now knows the newer version, so the same click succeeds and empties the field.
  await button('Add').click();
  await expect.element(page.getByText('Mine')).toBeVisible();
  await expect.element(field('Something to remember')).toHaveValue('');
});

test('saves entries that are written, changed and deleted while another one is being saved', async () => {
  await remember('Short answers', 'Sails');
  show(<MemoryTab />);
  await expect.element(page.getByText('Sails')).toBeVisible();
  // Keeps the first new entry in flight, so that everything up to the release happens during a
  // save.
  await service.hold('POST /assistant/memory/entries');
  await field('Something to remember').click();
  // Both texts are typed without another click, which also requires the field to keep the focus
  // after Enter.
  await userEvent.keyboard('Alder{Enter}Birch{Enter}');
  // The locator is evaluated anew at each use, so it finds the row even after the list has been
  // redrawn.
  const entry = (text: string) => page.getByRole('listitem').filter({ hasText: text });
  await entry('Sails').getByRole('button', { name: 'Delete' }).click();
  await entry('Short answers').getByRole('button', { name: 'Edit' }).click();
  await userEvent.fill(page.getByRole('listitem').getByRole('textbox'), 'Long answers');
  await button('Save').click();
  await service.release();
  const texts = async () =>
    (await assistantApi.getAssistantMemory()).entries.map(({ text }) => text);
  // Asks the service instead of the page, as the page may show changes that aren't saved yet. The
  // changed entry keeps its place, the deleted one is gone, and the new ones follow in the order
  // of typing.
  await expect.poll(texts).toEqual(['Long answers', 'Alder', 'Birch']);
});

test('saves a changed entry when the user opens another one', async () => {
  await remember('Short answers', 'Sails');
  show(<MemoryTab />);
  await expect.element(page.getByText('Sails')).toBeVisible();
  // Both entries offer "Edit" at this point, hence `first()`. Later the open entry has no such
  // button, and the plain locator is unique.
  await button('Edit').first().click();
  const entry = page.getByRole('listitem').getByRole('textbox');
  await entry.fill('Long answers');
  await button('Edit').click();
  // The same locator now finds the text box of the second entry, because the first one has closed.
  await expect.element(entry).toHaveValue('Sails');
  await expect.element(page.getByText('Long answers')).toBeVisible();
  // Checks that opening another entry really stored the text and didn't just display it.
  const { entries } = await assistantApi.getAssistantMemory();
  expect(entries.map(({ text }) => text)).toEqual(['Long answers', 'Sails']);
});

test('leaves a keyboard user at the entry that they have saved', async () => {
  await remember('Short answers', 'Sails');
  show(
    <main tabIndex={-1}>
      <MemoryTab />
    </main>,
  );
  // Still matches after the change, because "Sails at night" contains "Sails".
  const entry = page.getByRole('listitem').filter({ hasText: 'Sails' });
  await entry.getByRole('button', { name: 'Edit' }).click();
  // Uses the keyboard alone: appends to the text, moves on to the save button and presses it. A
  // new control between the two would need another Tab here.
  await userEvent.keyboard('{End} at night{Tab}{Tab}{Enter}');
  await expect.element(page.getByText('Sails at night')).toBeVisible();
  await expect.element(button('Save')).not.toBeInTheDocument();
  // One Tab from where the focus was left must reach "Edit" of the same entry. If the focus were
  // lost when the text box disappears, it would land elsewhere.
  await userEvent.tab();
  await expect.element(entry.getByRole('button', { name: 'Edit' })).toHaveFocus();
});

test("shows another device's change to an entry before overwriting it", async () => {
  const { version, entries } = await remember('Brief answers');
  show(<MemoryTab />);
  // The tab first shows the entries that it knew before, so wait for the new one.
  await expect.element(page.getByText('Brief answers')).toBeVisible();
  await button('Edit').click();
  const entry = page.getByRole('listitem').getByRole('textbox');
  await entry.fill('Shorter answers');
  // Passing the entry's id changes that entry instead of adding one. The version that the tab
  // holds is outdated from here on.
  await assistantApi.saveAssistantMemoryEntry(version, 'Long answers', entries[0]!.entry_id);
  await button('Save').click();
  await expect.element(page.getByText('Long answers')).toBeVisible();
  // The first save is refused: the list shows the other text, while the user's own stays in the
  // text box.
  await expect.element(entry).toHaveValue('Shorter answers');
  // The user has now seen the other version, so saving again may overwrite it.
  await button('Save').click();
  await expect.element(page.getByText('Shorter answers')).toBeVisible();
});

test('creates and runs a routine, and shows the result', async () => {
  show(<RoutinesTab />);
  await button('New routine').click();
  // Submits the empty form on purpose. readRoutineForm stops at the first invalid field, which is
  // the name.
  await button('Create').click();
  await expect.element(page.getByText('Please fill this in.')).toBeVisible();
  await field('Name').fill('Review');
  await field('What to do').fill('Collect what was said about tides');
  await button('Create').click();
  const routine = page.getByRole('listitem').filter({ hasText: 'Review' });
  // Nothing was chosen for the schedule, so this is the default of a new form: weekdays at 08:00.
  await expect.element(routine).toHaveTextContent('Monday to Friday at 08:00');
  await routine.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Run now' }).click();
  // The test never opens the history itself. Starting the run does that through `follow`.
  const runs = routine.getByRole('region', { name: 'Earlier runs' });
  // The status comes before the trigger in a row, so the pattern checks both in one go.
  await expect.element(runs).toHaveTextContent(/Done.*Started by you/);
  await expect.element(runs.getByRole('link', { name: 'View result' })).toBeVisible();
});

test('creates a routine only once after a lost response, and leaves it disabled if that happened elsewhere', async () => {
  show(<RoutinesTab />);
  await button('New routine').click();
  await field('Name').fill('Low water');
  await field('What to do').fill('Look at the tides');
  // Simulates a lost response. The connection can't be cut for this, because the browser would repeat the request by
  // itself.
  const { routine_id: id } = await assistantApi.createRoutine({
    name: 'Low water',
    instructions: 'Look at the tides',
    enabled: true,
    trigger: { kind: 'schedule', cron: '0 8 * * 1-5', time_zone: deviceTimeZone() },
  });
  // The routine created above equals what the form will send, including the default schedule. With
  // the failed answer, the tab is in the same position as after a lost response.
  await service.script('POST /assistant/routines', { status: 504 });
  await button('Create').click();
  await expect.element(page.getByText('Couldn’t save')).toBeVisible();
  // Switches the stored routine off elsewhere, which the later attempts must not undo.
  await assistantApi.setRoutineEnabled(id, false);
  await field('Name').fill('Spring tide');
  // The second attempt finds the stored "Low water" among the failed inputs and therefore updates
  // it instead of creating another. That update fails as well.
  await service.script(`PUT /assistant/routines/${id}`, { status: 400 });
  await button('Create').click();
  // The button is usable again once the second attempt has ended.
  await expect.element(button('Create')).toBeEnabled();
  // By now "Low water" and "Spring tide" have failed, and the service still has the first. The
  // third attempt finds it only if all failed inputs are remembered, not just the latest.
  await field('Name').fill('High water');
  await button('Create').click();
  // Filters by the instructions, because the name changes during the test.
  const routines = async () =>
    (await assistantApi.listRoutines()).filter(
      ({ instructions }) => instructions === 'Look at the tides',
    );
  // Exactly one routine may exist, with the original id, the last name and the switch still off.
  await expect
    .poll(routines)
    .toEqual([expect.objectContaining({ routine_id: id, name: 'High water', enabled: false })]);
});

test('polls a run until it has ended, and allows no second run before', async () => {
  const { routine_id: id } = await assistantApi.createRoutine({
    name: 'Patience',
    instructions: 'Wait',
    enabled: true,
    trigger: { kind: 'event', event_type: 'meeting.ready', keywords: [] },
  });
  // Builds a run in the form that the service sends. The components see `run_id` and a status such
  // as "queued" instead.
  const run = (status: string) => ({ runId: 'r', status: `ROUTINE_RUN_STATUS_${status}` });
  const runs = `GET /assistant/routines/${id}/runs`;
  await service.script(`POST /assistant/routines/${id}:run`, { status: 200, body: run('QUEUED') });
  // Covers the first requests for the runs, which come from opening the history and from polling
  // after one second and then every two.
  await service.script(runs, { status: 200, body: { runs: [run('RUNNING')] } }, 3);
  show(<RoutinesTab />);
  const routine = page.getByRole('listitem').filter({ hasText: 'Patience' });
  const more = routine.getByRole('button', { name: 'More' });
  const runNow = page.getByRole('menuitem', { name: 'Run now' });
  await more.click();
  await runNow.click();
  await expect.element(routine).toHaveTextContent('Running');
  await more.click();
  // The followed run is still in progress, so `canRun` is false.
  await expect.element(runNow).toHaveAttribute('aria-disabled', 'true');
  // Swaps the answers while polling goes on. Should a poll fall in between and not find the run,
  // it just continues, because `isOver` needs the run itself.
  await service.reset();
  await service.script(runs, { status: 200, body: { runs: [run('SUCCEEDED')] } }, 9);
  // The poll that sees the finished run stops following it, which allows the next start.
  await expect.element(runNow).not.toHaveAttribute('aria-disabled');
  await userEvent.keyboard('{Escape}');
  await expect.element(routine).toHaveTextContent('Done');
});

test('shows that no other routine can be changed while one is being switched off', async () => {
  for (const name of ['Neap', 'Spring'])
    await assistantApi.createRoutine({
      name,
      instructions: 'Look at the tides',
      enabled: true,
      trigger: { kind: 'event', event_type: 'meeting.ready', keywords: [] },
    });
  show(<RoutinesTab />);
  const enabled = (name: string) => page.getByRole('switch', { name });
  // The star stands for any routine id. Holding the request keeps "Neap" busy during the following
  // checks.
  await service.hold('POST /assistant/routines/*:setEnabled');
  await enabled('Neap').click();
  await expect.element(enabled('Spring')).toBeDisabled();
  const spring = page.getByRole('listitem').filter({ hasText: 'Spring' });
  // The menu can still be opened while another routine is busy, but its actions are disabled.
  await spring.getByRole('button', { name: 'More' }).click();
  const remove = page.getByRole('menuitem', { name: 'Delete' });
  await expect.element(remove).toHaveAttribute('aria-disabled', 'true');
  await service.release();
  // The menu has stayed open, and its item works again after the release.
  await remove.click();
  await button('Delete').click();
  await expect.element(enabled('Spring')).not.toBeInTheDocument();
  // The held request must have taken effect, too.
  await expect.element(enabled('Neap')).not.toBeChecked();
});

test('keeps a routine from being switched off or edited again while its form is being saved', async () => {
  await assistantApi.createRoutine({
    name: 'Slack',
    instructions: 'Look at the tides',
    enabled: true,
    trigger: { kind: 'event', event_type: 'meeting.ready', keywords: [] },
  });
  show(<RoutinesTab />);
  // Needs no name, because the switch has a role of its own and leaves "More" as the row's only
  // button.
  const more = page.getByRole('listitem').filter({ hasText: 'Slack' }).getByRole('button');
  await more.click();
  const edit = page.getByRole('menuitem', { name: 'Edit' });
  await edit.click();
  await service.hold('PUT /assistant/routines/*');
  await field('Name').fill('Slack water');
  // Enter in the name field submits the form.
  await userEvent.keyboard('{Enter}');
  // The sheet has closed and given the focus back, although the request is still held.
  await expect.element(more).toHaveFocus();
  // The switch keeps its old name until the service has answered.
  await expect.element(page.getByRole('switch', { name: 'Slack' })).toBeDisabled();
  await more.click();
  await expect.element(edit).toHaveAttribute('aria-disabled', 'true');
  await service.release();
  await expect.element(edit).not.toHaveAttribute('aria-disabled');
  await expect.element(page.getByText('Slack water')).toBeVisible();
});

test('removes the link to deleted results, and reports a routine that was deleted elsewhere', async () => {
  const { routine_id: id } = await assistantApi.createRoutine({
    name: 'Ebb',
    instructions: 'Look at the tides',
    enabled: true,
    trigger: { kind: 'event', event_type: 'meeting.ready', keywords: [] },
  });
  // Running the routine gives it a thread, whose id appears as `session_id`.
  await assistantApi.runRoutine(id);
  const threadOf = async () =>
    (await assistantApi.listRoutines()).find(({ routine_id }) => routine_id === id)!.session_id;
  await chatSessionsApi.deleteChatSession((await threadOf())!);
  // Deleting the thread must also clear its id on the routine, or a link would lead nowhere.
  expect(await threadOf()).toBeUndefined();

  show(<RoutinesTab />);
  const enabled = page.getByRole('switch', { name: 'Ebb' });
  // Waits for the row first. If the routine were deleted before the list had loaded, there would
  // be no switch to click.
  await expect.element(enabled).toBeVisible();
  await assistantApi.deleteRoutine(id);
  // The service answers "not found", so `run` reports the deletion and removes the row.
  await enabled.click();
  await expect.element(page.getByText("doesn't exist or was deleted")).toBeVisible();
  await expect.element(enabled).not.toBeInTheDocument();
});

test('lets the user add a library skill again after deleting it', async () => {
  show(<SkillsTab />);
  const card = page.getByRole('list', { name: 'Library' }).getByRole('listitem').first();
  await card.getByRole('button', { name: 'Add' }).click();
  await expect.element(card.getByRole('button', { name: 'Added' })).toBeDisabled();
  // The title depends on the library, so the pattern matches its beginning alone.
  await page.getByRole('button', { name: /^Delete / }).click();
  await button('Delete').click();
  // Here the match must be exact, because "Added" begins with "Add".
  await expect.element(card.getByRole('button', { name: 'Add', exact: true })).toBeEnabled();
});

test('deletes each confirmed skill, even if the one before is still being deleted', async () => {
  const titles = ['Ebb', 'Flood'];
  const about = { description: 'High water', instructions: 'Look' };
  for (const title of titles)
    await assistantApi.createSkill({ ...about, title, name: title.toLowerCase() });
  show(<SkillsTab />);
  // Holds both deletions, so the second one is confirmed while the first is unfinished.
  await service.script('DELETE /assistant/skills/*', { held: true }, 2);
  for (const title of titles) {
    await button(`Delete ${title}`).click();
    await button('Delete').click();
  }
  await service.release();
  const undeleted = async () =>
    (await assistantApi.listSkills()).filter(({ title }) => titles.includes(title));
  // Polls the service, because the deletions end some time after the release.
  await expect.poll(undeleted).toEqual([]);
});

test('requires a unique name for each skill', async () => {
  const taken = { name: 'shoals', title: 'shoals', description: 'shoals', instructions: 'shoals' };
  await assistantApi.createSkill(taken);
  show(<SkillsTab />);
  await button('New skill').click();
  const sheet = page.getByRole('dialog');
  // Fills in every field, so that the name already in use is the sole reason for the refusal.
  for (const name of ['Title', 'Name to type', 'What it is for', 'Instructions'])
    await sheet.getByRole('textbox', { name }).fill(taken.name);
  await sheet.getByRole('button', { name: 'Create' }).click();
  await expect.element(page.getByText('You already have a skill with this name.')).toBeVisible();
  await expect.element(sheet.getByText('a name that is still free')).toBeVisible();

  await sheet.getByRole('textbox', { name: 'Name to type' }).click();
  // Puts "My-" in front of the name. The expected "/my-shoals" shows that capitals become small
  // letters.
  await userEvent.keyboard('{Home}My-');
  await sheet.getByRole('button', { name: 'Create' }).click();
  await expect.element(page.getByText('/my-shoals')).toBeVisible();
  // The older skill is still there. This can't match the new one by accident, because "/my-shoals"
  // doesn't contain "/shoals".
  await expect.element(page.getByText('/shoals')).toBeVisible();
});

test('creates two skills in a row, although the first one is still being saved', async () => {
  show(<SkillsTab />);
  await service.script('POST /assistant/skills', { held: true }, 2);
  for (const name of ['kelp', 'reeds']) {
    await button('New skill').click();
    // Types through title, name, purpose and instructions, and then reaches the button with two
    // more Tabs. This relies on the sheet focusing its first field when it opens.
    await userEvent.keyboard(`${name}{Tab}${name}{Tab}Plants{Tab}Look{Tab}{Tab}{Enter}`);
  }
  await service.release();
  for (const name of ['kelp', 'reeds'])
    await expect.element(page.getByText(`/${name}`)).toBeVisible();
});

test('creates a skill again that was deleted elsewhere while the user was editing it', async () => {
  const input = { name: 'tides', title: 'Tides', description: 'High water', instructions: 'Look' };
  const { skill_id: id } = await assistantApi.createSkill(input);
  show(<SkillsTab />);
  await button('Edit Tides').click();
  // Happens while the sheet is open, so "Save" refers to a skill that no longer exists.
  await assistantApi.deleteSkill(id);
  await field('Title').fill('Low water');
  await button('Save').click();
  const skills = page.getByRole('list', { name: 'My skills' });
  await expect.element(skills.getByText('Low water')).toBeVisible();
  // The skill must appear once under its new title, without the old one beside it.
  await expect.element(skills.getByText('Tides', { exact: true })).not.toBeInTheDocument();
});

test("shows another device's change to a skill before deleting it", async () => {
  const input = { name: 'reefs', title: 'Reefs', description: 'Rocks', instructions: 'Look' };
  const { skill_id: id } = await assistantApi.createSkill(input);
  show(<SkillsTab />);
  await button('Delete Reefs').click();
  // Changes the skill between the question and the confirmation.
  await assistantApi.updateSkill(id, { ...input, instructions: 'Ask Ann' });
  await button('Delete').click();
  await expect.element(page.getByText('This has just been changed elsewhere')).toBeVisible();
  // The refusal has brought in the newer version, so asking again and confirming deletes it.
  await button('Delete Reefs').click();
  await button('Delete').click();
  await expect.element(page.getByText('Skill deleted')).toBeVisible();
});

test('merges the changes if two people edit different fields of the same skill', async () => {
  const input = {
    name: 'currents',
    title: 'Currents',
    description: 'High water',
    instructions: 'Look',
  };
  const { skill_id: id } = await assistantApi.createSkill(input);
  show(<SkillsTab />);
  await button('Edit Currents').click();
  await field('Title').fill('Low water');
  // The title now differs on both sides, while the instructions were changed elsewhere alone.
  await assistantApi.updateSkill(id, { ...input, title: 'Ebb', instructions: 'Ask Ann' });
  await button('Save').click();
  // The untouched field takes over the other value. The title is a conflict, so the sheet stays
  // open with a notice instead of saving.
  await expect.element(field('Instructions')).toHaveValue('Ask Ann');
  await expect.element(page.getByText('This was changed elsewhere, too')).toBeVisible();
  // The second save keeps the user's title and the instructions from elsewhere.
  await button('Save').click();
  await expect
    .poll(assistantApi.listSkills)
    .toContainEqual(expect.objectContaining({ title: 'Low water', instructions: 'Ask Ann' }));
});

test('loads a list again after a failure when the user returns, and removes the error', async () => {
  await service.script('GET /assistant/memory', { status: 400 });
  show(<MemoryTab />);
  const retry = button('Retry');
  await expect.element(retry).toBeVisible();
  // Simulates the user's return. "Retry" is never clicked, so the reload must start by itself.
  comeBackLater();
  await expect.element(field('Something to remember')).toBeVisible();
  await expect.element(retry).not.toBeInTheDocument();
});

test('keeps a new skill if an earlier request for the list ends later', async () => {
  const { loadSkills, putSkill } = useAssistantStore.getState();
  // Holds back an answer without any skills, which is outdated once the new skill is stored.
  await service.script('GET /assistant/skills', { status: 200, body: {}, held: true });
  // Isn't awaited here, because the request can't end before the release.
  const look = loadSkills(true);
  const [added] = await assistantApi.listSkillLibrary();
  putSkill(await assistantApi.installSkill(added!.library_id));
  await service.release();
  // The late, empty answer must not replace the list. The skill added in the meantime has to be
  // part of the result.
  expect(await look).toContainEqual(expect.objectContaining({ name: added!.name }));
});
