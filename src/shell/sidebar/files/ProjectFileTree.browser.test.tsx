/*
 * Runs the file tree in a browser, once with a simulated local folder and once with the cloud copy
 * from the test service. Both tests render the same element in a memory router, which is created
 * anew for each test so that the location starts fresh. The layout store decides where a file
 * opens, and the project store decides which source is shown, so both are reset after each test.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import type {
  LocalFileEntry,
  LocalToolArguments,
  LocalToolOutcome,
} from '#features/projects/device/localTools.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { useShellLayoutStore } from '#shell/layout/shellLayoutStore.ts';
import { ProjectFileTreeSource } from './ProjectFileTreeSource.tsx';

const projectId = 'sample-tool-library';
const tree = <ProjectFileTreeSource enabled projectId={projectId} rulesKey="" />;
let router: ReturnType<typeof createMemoryRouter>;

beforeAll(async () => {
  storeTokens(await service.signIn());
});
beforeEach(() => {
  router = createMemoryRouter([{ path: '*', element: tree }]);
});
// Removing the bindings is enough to return to the cloud copy, even though the simulated bridge
// stays on the global object.
afterEach(() => {
  undraw();
  useShellLayoutStore.getState().setActive(false);
  useDesktopProjectStore.setState({ bindings: {} });
});

const show = () => renderElement(<RouterProvider router={router} />);
/**
 * The name must match exactly, because a search for `0.csv` would otherwise also find `10.csv`.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true });

/**
 * Binds the project to a local folder with two directories: `sheets` with 150 files, and `locked`, which can't be read
 * at the first attempt.
 */
function bindFolder() {
  // Shared by all calls of `listFiles`, so that the first attempt to read `locked` fails and later
  // ones return an empty directory.
  let refused = false;
  const sheets = Array.from({ length: 150 }, (_, index) => `sheets/${index}.csv`);
  const entry = (path: string, isDir = false) => ({ path, isDir, sizeBytes: 0, modifiedAt: 0 });
  // Builds an answer of the bridge. Inside this function, it hides the imported `page` of the
  // browser.
  const page = (entries: LocalFileEntry[], nextPageToken = '') =>
    ({ ok: true, tool: 'list_files', entries, nextPageToken }) as const;

  async function listFiles(
    _: string,
    { path, limit, pageToken }: LocalToolArguments['list_files'],
  ): Promise<LocalToolOutcome<'list_files'>> {
    if (!path) return page(['locked', 'sheets'].map((name) => entry(name, true)));
    if (path === 'sheets') {
      // With a limit of 100, the first page has the files 0 to 99 and the second has 100 to 149.
      // The token `rest` just has to be non-empty, to announce another page.
      return pageToken
        ? page(sheets.slice(limit).map((path) => entry(path)))
        : page(
            sheets.slice(0, limit).map((path) => entry(path)),
            'rest',
          );
    }
    if (refused) return page([]);
    refused = true;
    return { ok: false, failure: 'permission_denied', message: '' };
  }
  // The tree chooses the local source only if there is both a bridge and a binding for the
  // project, so both are set up here.
  Object.assign(globalThis, { vorlaneDesktop: { projects: { listFiles } } });
  const binding = { projectId, folderName: 'tools', boundAt: 1 };
  useDesktopProjectStore.setState({ bindings: { [projectId]: binding } });
}

test('reads the directories of a local folder when they are opened, and can retry a locked one', async () => {
  bindFolder();
  show();
  await row('locked').click();
  await expect.element(page.getByText('You don’t have permission to read this file')).toBeVisible();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByText('This folder is empty')).toBeVisible();

  row('locked').element().focus();
  // The left arrow closes `locked`, the down arrow moves to `sheets`, and the right arrow opens
  // it.
  await userEvent.keyboard('{ArrowLeft}{ArrowDown}{ArrowRight}');
  await expect.element(row('99.csv')).toBeInTheDocument();
  await expect.element(row('100.csv')).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Load more' }).click();
  await expect.element(row('149.csv')).toBeInTheDocument();
  row('sheets').element().focus();
  await userEvent.keyboard('{End}');
  await expect.element(row('149.csv')).toHaveFocus();
});

test('opens a file of the cloud copy in the review pane, or on its own page if there is no pane', async () => {
  await service.reset();
  show();
  await row('Lenders').click();
  await row('Agnes.md').click();
  await expect.element(row('Agnes.md')).toHaveAttribute('aria-current', 'page');
  // The layout isn't active here, so the file opens by navigation. The slash in its path is
  // encoded in the query.
  expect(router.state.location).toMatchObject({
    pathname: `/projects/${projectId}/files`,
    search: '?source=cloud&file=Lenders%2FAgnes.md',
  });

  // From here on there is a pane, so the next file is added to the review items.
  useShellLayoutStore.getState().setActive(true);
  await row('House rules.md').click();
  await expect.element(row('House rules.md')).toHaveAttribute('aria-current', 'page');
  const [opened] = useShellLayoutStore.getState().reviewItems;
  expect(opened).toMatchObject({ kind: 'file', source: 'cloud', versionId: expect.any(String) });
  // Opening a directory and two files needed no further request, because the cloud copy arrives as
  // one list.
  expect((await service.requests()).filter(({ path }) => path.endsWith('/files'))).toHaveLength(1);
});
