/*
 * Runs the project pages in a real browser against a test service. Most tests open a page through
 * a memory router, act as the user would, and check the screen, the requests or the stored data.
 * The service can hold a request until it's released, or answer it with a scripted failure, which
 * makes races and lost responses repeatable. Changes by other people are made by calling the API
 * directly or by storing another account's tokens. Every test starts signed in and with the
 * service reset.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { holdLock } from '#base/locks.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { activeThread } from '#features/assistant/chat/threads/threadLists.ts';
import { projectApi, projectMembersApi } from '#features/projects/api.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import { bindProjectFolder, removeThisDevice } from '#features/projects/device/binding.ts';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { FolderSyncNotice } from '#features/projects/device/FolderSyncNotice.tsx';
import { RecordingProjectLinkNotice } from '#features/projects/RecordingProjectLinkNotice.tsx';
import { useRecordingLinkFailures } from '#features/projects/recordingLinks.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { pathPattern } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { momentsApi } from '#models/moments/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { projectPages } from './pages.ts';

/**
 * This project exists at the service from the start and is shared by the tests, so a test that
 * changes its members or folder has to undo that.
 */
const id = 'sample-tool-library';
/**
 * Exact, so that 'Sync' or 'Remove' doesn't also match a longer label.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const dialog = page.getByRole('dialog');

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

/** Opens a page of a project. All other paths show only the notice, as the frame would. */
function open(path: string) {
  // Uses the real page definitions, so the tests cover their paths and lazy loading, too.
  const pages = projectPages.map(({ path: address, component: Page }) => ({
    path: pathPattern(address),
    element: (
      <>
        <FolderSyncNotice />
        <Page />
      </>
    ),
  }));
  // Gives the tests somewhere to go outside the project pages, such as '/' or '/elsewhere'.
  const elsewhere = { path: '*', element: <FolderSyncNotice /> };
  const router = createMemoryRouter([...pages, elsewhere], {
    initialEntries: [path],
  });
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
  // Returned so that tests can navigate and read the current path without a browser address.
  return router;
}

test('sends only the changed settings, and asks before discarding unsaved settings', async () => {
  const router = open(appRoutes.project(id, 'settings'));
  const name = page.getByRole('textbox', { name: 'Name' });
  // The spaces around the name must survive while the user is editing. They're gone only after
  // saving, when the field and the request have 'Tools'.
  await name.fill('  Tools ');
  // Not awaited, because the dialog holds up the navigation until it's answered.
  void router.navigate(appRoutes.project(id, 'members'));
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(name).toHaveValue('  Tools ');

  const rules = page.getByRole('textbox', { name: 'Files to leave out' });
  // A single rule of 257 characters is refused, with the message that states the limits.
  await rules.fill('x'.repeat(257));
  await button('Save').click();
  await expect.element(page.getByText('At most 200 rules')).toBeVisible();
  // Emptying the field brings back its saved value, so the rules must be missing from the request.
  await rules.fill('');
  await button('Save').click();
  await expect.element(name).toHaveValue('Tools');
  // Takes the first PATCH. Had the refused save been sent, it would be found here instead.
  const [sent] = (await service.requests()).filter(({ call }) => call.startsWith('PATCH'));
  expect(sent!.body).toEqual({ projectId: id, name: 'Tools' });

  // Another project already has this name, so the save fails and the text remains unsaved.
  await name.fill('Mill Lane workshop');
  await button('Save').click();
  await expect.element(page.getByText('already have a project with this name')).toBeVisible();
  await name.fill('Other tools');
  // Unsaved text is also kept in localStorage. Joining all values avoids depending on the key
  // under which it's stored.
  const textsOnDevice = () => Object.values(localStorage).join();
  await expect.poll(textsOnDevice).toContain('Other tools');
  void router.navigate(appRoutes.project(id, 'members'));
  await dialog.getByRole('button', { name: 'Discard' }).click();
  await expect.element(page.getByRole('heading', { name: 'Invitations' })).toBeVisible();
  expect(page.getByText('What you wrote hasn’t been saved').query()).toBeNull();
  // Discarding must delete the stored text as well, or it would come back later.
  expect(textsOnDevice()).not.toContain('Other tools');
});

test('shows changes by another member, and sends only the fields that the user has changed', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Shared', description: '' });
  open(appRoutes.project(project_id, 'settings'));
  const description = page.getByRole('textbox', { name: 'Description' });
  await description.fill('Written here');
  // Stands for another member's change, made past the page. The page learns of it when the store
  // fetches the project in the next step.
  await projectApi.updateProject(project_id, { name: 'Written elsewhere', description: 'There' });
  await useProjectStore.getState().fetchProject(project_id);
  await expect
    .element(page.getByRole('textbox', { name: 'Name' }))
    .toHaveValue('Written elsewhere');
  // The other member's description is shown next to the user's own text, which isn't overwritten.
  // The name, which the user hasn't touched, is simply replaced.
  await expect.element(page.getByText('There', { exact: true })).toBeVisible();
  // Clears the recorded requests. Otherwise the update made above would be counted along with the
  // one from the page.
  await service.reset();
  await button('Save').click();
  const sent = async () =>
    (await service.requests())
      .filter(({ call }) => call.startsWith('PATCH'))
      .map(({ body }) => body);
  await expect.poll(sent).toEqual([{ projectId: project_id, description: 'Written here' }]);
});

test('keeps what the user writes while the settings are being saved', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Slow', description: '' });
  open(appRoutes.project(project_id, 'settings'));
  const description = page.getByRole('textbox', { name: 'Description' });
  const rules = page.getByRole('textbox', { name: 'Files to leave out' });
  await description.fill('One.');
  await rules.fill('*.log\n\n*.tmp\n');
  // Keeps the first save unanswered while the user goes on writing.
  await service.hold(`PATCH /projects/${project_id}`);
  await button('Save').click();
  await rules.fill('*.log\n\n*.tmp\nsecrets/');
  // The space at the end matters: if the response put the saved 'One.' back into the field, typing
  // 'Two.' would give 'One.Two.'.
  await description.fill('One. ');
  await service.release();
  await expect.element(page.getByText('Settings saved')).toBeVisible();
  // Types into the field that has the focus, so this also checks that saving doesn't take the
  // focus away.
  await userEvent.keyboard('Two.');
  await button('Save').click();
  const stored = () => projectApi.getProject(project_id);
  await expect
    .poll(stored)
    .toMatchObject({ description: 'One. Two.', ignore_rules: ['*.log', '*.tmp', 'secrets/'] });
  // The user's own first save must not look like a change by somebody else.
  await expect.element(page.getByText('changed elsewhere')).not.toBeInTheDocument();
});

test('saves settings again after a lost response, without reporting a conflict', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Lost answer', description: '' });
  open(appRoutes.project(project_id, 'settings'));
  await page.getByRole('textbox', { name: 'Description' }).fill('Written here');
  // The service carries out the change but its answer is lost. The page reports a failure although
  // the new description is already stored.
  await service.script(`PATCH /projects/${project_id}`, { drop: 'answer' }, 99);
  await button('Save').click();
  await expect.element(page.getByText('Couldn’t save the settings')).toBeVisible();
  await service.reset();
  // The service already has this description now. It must count as the user's own text and not as
  // a conflict.
  await button('Save').click();
  await expect.element(page.getByText('Settings saved')).toBeVisible();
});

test('disconnects a folder at the second attempt if the service has failed at the first', async () => {
  const shell = installDesktopShell();
  shell.folders.choose('Tools');
  open(appRoutes.project(id, 'overview'));
  await button('Choose folder').click();
  await expect.element(button('Disconnect folder')).toBeVisible();
  // A page that was just opened hasn't loaded the bindings yet.
  useDesktopProjectStore.getState().setBindings([]);
  await button('Disconnect folder').click();
  // Only the first attempt fails, as the script is used up by it.
  await service.script(`DELETE /projects/${id}/devices/this-computer`, { status: 503 });
  const confirm = dialog.getByRole('button', { name: 'Disconnect folder' });
  await confirm.click();
  await expect.element(page.getByText('Couldn’t disconnect')).toBeVisible();
  // The same button is pressed again, so the dialog must have stayed open after the failure.
  await confirm.click();
  await expect.element(page.getByText('No computer has a folder')).toBeVisible();
  await expect.element(dialog).not.toBeInTheDocument();
  Reflect.deleteProperty(window, 'appshell');
});

test('asks before a sync deletes files for all members, even if the user leaves the page and returns', async () => {
  const shell = installDesktopShell();
  // Registered before anything can fail, so that later tests don't find themselves in the desktop
  // app.
  onTestFinished(() => void Reflect.deleteProperty(window, 'appshell'));
  shell.folders.choose('Tools');
  await bindProjectFolder(await projectApi.getProject(id));
  const router = open(appRoutes.project(id, 'files'));
  // Holds the folder's lock as another window would during its sync. The returned function
  // releases it.
  const lock = await holdLock(`vorlane.folder.${id}`);
  await button('Sync').click();
  await expect.element(page.getByText('already syncing in another window')).toBeVisible();
  lock();
  await button('Sync').click();
  await expect.poll(() => Object.keys(shell.folders.textsOf('Tools'))).not.toEqual([]);
  await expect.element(button('Sync')).toBeEnabled();
  // Remembered for the comparison further down, after the files have been deleted from the folder
  // and fetched again.
  const files = shell.folders.textsOf('Tools');
  // With an empty folder, the next sync would delete all these files from the project, which is
  // what the question is about.
  for (const path of Object.keys(files)) shell.folders.remove('Tools', path);
  await button('Sync').click();
  await expect.element(dialog).toHaveTextContent('Delete these files for everybody?');
  // Leaving the page takes the dialog away but doesn't answer it. The notice, which is shown on
  // all paths, says that the sync is still waiting.
  await router.navigate('/');
  await expect.element(dialog).not.toBeInTheDocument();
  await expect.element(page.getByText('waiting for your answer')).toBeVisible();
  await router.navigate(appRoutes.project(id, 'files'));
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  // Cancelling has deleted nothing, so the next sync has to ask again.
  await button('Sync').click();
  await expect.element(dialog).toBeVisible();
  // Without a folder there is nothing left to ask, so the open question must close.
  await removeThisDevice(id);
  await expect.element(dialog).not.toBeInTheDocument();
  await bindProjectFolder(await projectApi.getProject(id));
  await button('Sync').click();
  // After binding again, the empty folder counts as new, so the sync fetches the files instead of
  // deleting them. That they're all there also shows that none was deleted from the project.
  await expect.poll(() => shell.folders.textsOf('Tools')).toEqual(files);
  await expect.element(button('Sync')).toBeEnabled();

  // The sync fails after the user has left the page.
  let breakOff!: (failure: Error) => void;
  // Keeps the scan open until breakOff is called. The failure is passed as the result of the
  // promise, not as a rejection.
  shell.answer('Workspace.scan', new Promise((resolve) => (breakOff = resolve)));
  await button('Sync').click();
  await router.navigate('/');
  // Makes sure that the page is gone before the sync fails, so that the failure can only show up
  // in the notice.
  await expect.element(page.getByRole('heading')).not.toBeInTheDocument();
  breakOff(new Error('EIO'));
  const notice = page.getByRole('listitem').filter({ hasText: 'couldn’t be synced' });
  await notice.getByRole('button', { name: 'View' }).click();
  await expect.element(notice).not.toBeInTheDocument();
  // Unbinds the shared project's folder for the tests that follow.
  await removeThisDevice(id);
});

test('does not open a new project if the user has gone to another page before it is created', async () => {
  const router = open(appRoutes.projects);
  await button('New project').click();
  await page.getByRole('textbox', { name: 'Name' }).fill('Late');
  await service.hold('POST /projects');
  await button('Create').click();
  // Escape must not close the dialog while the project is being created. The field with 'Late' is
  // still there.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Late');
  await router.navigate('/elsewhere');
  await expect.element(page.getByRole('textbox', { name: 'Name' })).not.toBeInTheDocument();
  // The project is created only now, when the user is elsewhere. The message still appears, but
  // the path must stay the same.
  await service.release();
  await expect.element(page.getByText('Project created')).toBeVisible();
  expect(router.state.location.pathname).toBe('/elsewhere');
});

test('shows an error if the search for recordings fails, not an empty result', async () => {
  await service.script('GET /moments', { status: 503 }, 9);
  open(appRoutes.project(id, 'meetings'));
  await button('Add recordings').click();
  await expect.element(dialog.getByRole('alert')).toBeVisible();
  await expect.element(page.getByText('Nothing found')).not.toBeInTheDocument();
  // Ends the scripted failures, so that Retry gets a real answer.
  await service.reset();
  await dialog.getByRole('button', { name: 'Retry' }).click();
  await expect.element(dialog.getByText('Why reservations get abandoned')).toBeVisible();
});

test('marks the recordings that are already in the project', async () => {
  const { id: rope } = await momentsApi.createMoment({ title: 'Rope' });
  // Adds the recording through the API, so the dialog has to find out from the project that 'Rope'
  // is already there.
  await projectRecordingsApi.addToProject({ id, name: 'Tool library' }, [rope]);
  open(appRoutes.project(id, 'meetings'));
  await expect.element(page.getByText('Rope')).toBeVisible();
  await button('Add recordings').click();
  await expect.element(dialog.getByRole('checkbox', { name: 'Rope' })).toBeDisabled();
});

test('shows an error if the next page of projects cannot be loaded', async () => {
  open(appRoutes.projects);
  const all = () => useProjectStore.getState().scopes.all;
  // Waits for the first page of the list, because a response that came later would overwrite the
  // state set below.
  await expect.poll(() => all().loaded && !all().loading).toBe(true);
  const { scopes } = useProjectStore.getState();
  // Pretends that there is a second page, which makes the button appear without creating many
  // projects. The other scopes are kept.
  useProjectStore.setState({ scopes: { ...scopes, all: { ...all(), nextPageToken: '2' } } });
  await service.script('GET /projects', { status: 403 });
  await button('Load more').click();
  await expect.element(page.getByText('You don’t have permission to view this')).toBeVisible();
});

test('shows that an invitation was revoked after the user has opened it', async () => {
  const { token, invitation_id } = await projectMembersApi.createProjectInvitation(id, {
    role: 'viewer',
  });
  // The page uses whichever tokens are stored, so the test can switch between the owner and the
  // invited person without opening the page again.
  const owner = await service.signIn();
  storeTokens(await service.signIn('new@example.com'));
  open(appRoutes.projectInvitation(token));
  await expect.element(page.getByText('Sam has invited you to join “Tool')).toBeVisible();
  storeTokens(owner);
  // Revoked by the owner while the invited person still has the page open with the old details.
  await projectMembersApi.revokeProjectInvitation(id, invitation_id);
  storeTokens(await service.signIn('new@example.com'));
  await button('Join').click();
  await expect.element(page.getByText('Ask the person who invited you')).toBeVisible();
});

test('lists a new invitation once, even if the list was loaded before the response to its creation', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Slow list', description: '' });
  const invitations = `/projects/${project_id}/invitations`;
  const { access_token } = await service.signIn();
  // Creates the invitation past the page, so that the list contains it from the beginning.
  const body = await service.post(invitations, {}, access_token);
  open(appRoutes.project(project_id, 'members'));
  await expect.element(button('Revoke')).toBeVisible();
  // The page's own request gets this same invitation as its answer, just as if the list had been
  // loaded after the creation but before the response. Adding it blindly would show it twice.
  await service.script(`POST ${invitations}`, { status: 200, body });
  await button('Create link').click();
  const created = page.getByText('The link was shown once');
  await expect.element(created.first()).toBeVisible();
  expect(created.elements()).toHaveLength(1);
});

test('doesn’t let the user change the role of an invitation while its link is being created', async () => {
  open(appRoutes.project(id, 'members'));
  const role = page.getByRole('combobox', { name: 'Role', exact: true });
  await expect.element(role).toBeEnabled();
  // While this request is held, a changed role would no longer match the link that is being
  // created.
  await service.hold(`POST /projects/${id}/invitations`);
  await button('Create link').click();
  await expect.element(role).toBeDisabled();
  await service.release();
  await expect.element(dialog).toBeVisible();
});

test('after a project was deleted, removes it and its threads from lists and recordings', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Short life', description: '' });
  const router = open(appRoutes.projects);
  await expect.element(page.getByText('Short life')).toBeVisible();
  // Leaves traces of the project outside its own pages: as the project for the next recording, and
  // as a thread in the chat.
  useWorkspaceMeetingStore.setState({ nextProject: { id: project_id, name: 'Short life' } });
  useChatStore.getState().beginThread(project_id);
  await useChatStore.getState().ask('Who moves in?');
  const threadIds = () => useChatStore.getState().threads.map(({ threadId }) => threadId);
  const { threadId } = activeThread(useChatStore.getState());
  // Deleted past the page, so the app first notices when it opens the project and finds it gone.
  await projectApi.deleteProject(project_id);
  await router.navigate(appRoutes.project(project_id, 'overview'));
  await page.getByRole('link', { name: 'See all projects' }).click();
  await expect.element(page.getByText('Mill Lane workshop')).toBeVisible();
  await expect.element(page.getByText('Short life')).not.toBeInTheDocument();
  expect(useWorkspaceMeetingStore.getState().nextProject).toBeUndefined();
  // Polled, because the thread may disappear later than the project.
  await expect.poll(threadIds).not.toContain(threadId);
});

test('deletes a project although another of its settings is still being saved', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Brief', description: '' });
  // Scripts are enabled from the start, and the click on the checkbox below then starts a save
  // that stays unanswered.
  await projectApi.updateProject(project_id, { exec_enabled: true });
  const router = open(appRoutes.project(project_id, 'settings'));
  await service.hold(`PATCH /projects/${project_id}`);
  await page.getByRole('checkbox').click();
  await button('Delete project').click();
  await dialog.getByRole('button', { name: 'Delete project' }).click();
  await expect.poll(() => router.state.location.pathname).toBe(appRoutes.projects);
});

test('deletes a project at the second attempt if the response to the first was lost', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Unanswered', description: '' });
  const router = open(appRoutes.project(project_id, 'settings'));
  await button('Delete project').click();
  // Keeps the real function, since the replacement below has to send the request itself.
  const { fetch } = window;
  // Applies to one request only, the first deletion. The service does delete the project, but the
  // page sees a network failure. The second attempt then meets a project that no longer exists,
  // and this must count as success.
  vi.spyOn(window, 'fetch').mockImplementationOnce(async (...request) => {
    await fetch(...request);
    throw new TypeError('Failed to fetch');
  });
  const confirm = dialog.getByRole('button', { name: 'Delete project' });
  await confirm.click();
  await expect.element(page.getByText('Couldn’t delete')).toBeVisible();
  await confirm.click();
  await expect.poll(() => router.state.location.pathname).toBe(appRoutes.projects);
});

test('shows a notice for a recording that could not be added to its project, until it is added', async () => {
  resetSession();
  storeTokens(await service.signIn());
  const call = `POST /projects/${id}/moments:link`;
  const [moment] = (await momentsApi.listMoments()).moments;
  // Fails twice: for the first attempt and for Retry. The third attempt succeeds.
  await service.script(call, { status: 503 }, 2);
  const links = useRecordingLinkFailures.getState();
  // follow returns the function that stops it, which is called when the test ends.
  onTestFinished(links.follow(1));
  renderElement(
    <ToastProvider>
      <RecordingProjectLinkNotice />
    </ToastProvider>,
  );
  links.add({ project: { id, name: 'Tool library' }, momentId: moment!.id });
  const notice = page.getByText('isn’t in “Tool library” yet');
  await button('Retry').click();
  const sent = async () => (await service.requests()).filter((request) => request.call === call);
  await expect.poll(sent).toHaveLength(2);
  // While the first notice fades out, the notice of the second failure is already shown.
  const raised = () => notice.elements().filter((each) => !each.closest('[data-leaving]'));
  await expect.poll(raised).toHaveLength(1);
  // Coming back online starts another attempt without any click by the user.
  for (const network of ['offline', 'online']) window.dispatchEvent(new Event(network));
  await expect.element(notice).not.toBeInTheDocument();
  // Three requests in all, so going offline and online caused exactly one more.
  expect(await sent()).toHaveLength(3);
});

/** Opens the list of members with Maud and New, who can view the project until the end of the test. */
async function openTwoMembers() {
  // Both members accept the same token, so one invitation is enough.
  const { token } = await projectMembersApi.createProjectInvitation(id, { role: 'viewer' });
  for (const member of ['maud@example.com', 'new@example.com']) {
    storeTokens(await service.signIn(member));
    await projectMembersApi.acceptProjectInvitation(token);
  }
  // Back to the owner, whose rights are needed for the page and for removing the members
  // afterwards.
  storeTokens(await service.signIn());
  onTestFinished(async () => {
    for (const { user, role } of await projectMembersApi.listProjectMembers(id))
      if (role !== 'owner') await projectMembersApi.removeProjectMember(id, user.user_id);
  });
  open(appRoutes.project(id, 'members'));
}

test('shows the new role of a member while it is being saved, and the old one again if that fails', async () => {
  await openTwoMembers();
  const roleOf = (name: string) => page.getByRole('combobox', { name: `Role: ${name}` });
  // Catches the first change of a role, which is Maud's, and fails it when it's released. The
  // change for New goes through at once.
  await service.script(`PATCH /projects/${id}/members/*`, { held: true, status: 503 });
  await roleOf('Maud').selectOptions('editor');
  await roleOf('New').selectOptions('editor');
  await expect.element(page.getByText('Role changed')).toBeVisible();
  // Saving New's role must not reset the one that is still pending for Maud.
  await expect.element(roleOf('Maud')).toHaveValue('editor');
  await service.release();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Only the failed change is taken back. Restoring the whole list from before would also undo
  // New's role.
  await expect.element(roleOf('Maud')).toHaveValue('viewer');
  await expect.element(roleOf('New')).toHaveValue('editor');
});

test('removes a member after one question', async () => {
  await openTwoMembers();
  // Maud comes first in the list, as the question confirms.
  await button('Remove').first().click();
  await expect.element(dialog).toHaveTextContent('Remove Maud from the project?');
  await dialog.getByRole('button', { name: 'Remove' }).click();
  await expect.element(page.getByText('Member removed')).toBeVisible();
  await expect.element(page.getByRole('combobox', { name: 'Role: Maud' })).not.toBeInTheDocument();
  await expect.element(page.getByRole('combobox', { name: 'Role: New' })).toBeVisible();
});

test('tells a member who leaves that their recordings stay, and lets them go', async () => {
  const { token } = await projectMembersApi.createProjectInvitation(id, { role: 'editor' });
  const owner = await service.signIn();
  // The test ends with Maud signed in, so the owner's tokens are put back.
  onTestFinished(() => storeTokens(owner));
  storeTokens(await service.signIn('maud@example.com'));
  await projectMembersApi.acceptProjectInvitation(token);
  const router = open(appRoutes.project(id, 'members'));
  await button('Leave project').click();
  await expect.element(dialog.getByText('all members can still open it')).toBeVisible();
  await dialog.getByRole('button', { name: 'Leave project' }).click();
  await expect.poll(() => router.state.location.pathname).toBe(appRoutes.projects);
});

test.each([
  ['who leaves', 'Leave project', 'You have left the project'],
  ['whom the owner removes', 'Remove', 'Member removed'],
])(
  'reports success for a member %s, even if this has already happened',
  async (_, action, done) => {
    const { token } = await projectMembersApi.createProjectInvitation(id, { role: 'viewer' });
    const owner = await service.signIn();
    const member = await service.signIn('maud@example.com');
    onTestFinished(() => storeTokens(owner));
    storeTokens(member);
    await projectMembersApi.acceptProjectInvitation(token);
    // The member leaves by themselves in the first case. In the second, the owner acts on the
    // member's row.
    if (action === 'Remove') storeTokens(owner);
    open(appRoutes.project(id, 'members'));
    await button(action).click();
    await expect.element(dialog).toBeVisible();
    // Ends the membership with the member's own token while the dialog is open. The confirmed
    // request therefore finds nothing left to end, and the page must still report success.
    await service.post(`/projects/${id}:leave`, {}, member.access_token);
    await dialog.getByRole('button', { name: action }).click();
    await expect.element(page.getByText(done)).toBeVisible();
  },
);
