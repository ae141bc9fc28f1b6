/*
 * Tests the import of a folder as a project, with a double in place of the desktop shell and its
 * folder picker. Each test chooses the folder that the picker will return, clicks the button, and
 * then goes through one way in which the form opens: a name that is taken, a folder that can't be
 * bound, or a cancelled import. The checks compare the folders that the shell still holds and the
 * project that was created.
 */
import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { MemoryRouter, useLocation } from 'react-router';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { threadsHome } from '#routing/threadRoute.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { projectApi } from './api.ts';
import { FolderImport } from './FolderImport.tsx';

const shell = installDesktopShell();
/**
 * A locator looks up its element anew at each use, so all tests can share this one.
 */
const name = page.getByLabelText('Name');

const Path = () => <output>{useLocation().pathname}</output>;

/** Returns the folders to which the client has access. */
const folders = () => shell.folders.leave().map(({ workspace }) => workspace);

/** Expects that the folder belongs to the project, and that the page of the project is open. */
async function expectProject(project: string, folder: string): Promise<void> {
  // The form must be closed before the projects are listed, because it closes only when the import
  // has ended.
  await expect.element(name).not.toBeInTheDocument();
  const { items } = await projectApi.listProjects('owned');
  // `others` must be empty: a retry must not create a second project with the same name.
  const [made, ...others] = items.filter((each) => each.name === project);
  expect(others).toEqual([]);
  expect(folders().at(-1)).toMatchObject({ name: folder, tag: made!.project_id });
  const path = threadsHome(made!.project_id);
  await expect.element(page.getByRole('status')).toHaveTextContent(path);
}

async function addFolder(folder: string): Promise<void> {
  // The choice has to be set before the click, which opens the picker.
  shell.folders.choose(folder);
  renderElement(
    <MemoryRouter>
      <FolderImport />
      <Path />
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: 'Add a folder from this computer' }).click();
}

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

test('asks for another name if a project with the name of the folder exists, and keeps the picked folder', async () => {
  // Takes the name of the folder in advance, so that the import has to ask for another one.
  await projectApi.createProject({ name: 'Harbour fair', description: '' });
  await addFolder('Harbour fair');
  await expect.element(page.getByText('You already have a project with this name')).toBeVisible();
  await name.fill('Harbour fair 2027');
  await page.getByRole('button', { name: 'Create project' }).click();
  await expectProject('Harbour fair 2027', 'Harbour fair');
});

test('lets the user pick a folder again if the first one can’t be bound to the new project', async () => {
  // Folders are compared with this earlier list rather than with an empty one, so ones left by
  // other tests don't matter.
  const before = folders();
  const workspace = shell.plugins.Workspace as Record<string, () => Promise<void>>;
  // Only the first binding fails. The second attempt reaches the real method of the double.
  vi.spyOn(workspace, 'setTag').mockRejectedValueOnce(new Error('[internal] The disk is full'));
  await addFolder('Boats');
  // A disabled name shows that the project exists by now and only its folder is missing.
  await expect.element(name).toBeDisabled();
  // Polls, because the folder is released some time after the failure.
  await expect.poll(folders).toEqual(before);
  shell.folders.choose('Boats on another disk');
  await page.getByRole('button', { name: 'Choose folder' }).click();
  await expectProject('Boats', 'Boats on another disk');
});

test('releases the picked folder if the user cancels', async () => {
  const before = folders();
  await projectApi.createProject({ name: 'Nets', description: '' });
  await addFolder('Nets');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(name).not.toBeInTheDocument();
  await expect.poll(folders).toEqual(before);
});
