/*
 * Tests in a browser that importing a folder as the first project ends on that project's page. The
 * service double holds back the request that binds the folder, so the test can look at the list in
 * the state between creation and binding.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { MemoryRouter, useLocation } from 'react-router';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { projectApi } from '#features/projects/api.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { threadsHome } from '#routing/threadRoute.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { type CommandScope, CommandScopeContext } from '../../commands/commandScope.ts';
import { useWorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';
import { ProjectList } from './ProjectList.tsx';

installDesktopShell();

/**
 * Shows the list with the real sidebar model. The output element has the implicit role status,
 * through which the test reads the current path.
 */
function Projects() {
  const model = useWorkspaceSidebarModel();
  return (
    <>
      <ProjectList model={model} />
      <output>{useLocation().pathname}</output>
    </>
  );
}

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn('new@example.com'));
});

test('opens the first project that is made from a folder', async () => {
  renderElement(
    <MemoryRouter>
      <CommandScopeContext value={{} as CommandScope}>
        <Projects />
      </CommandScopeContext>
    </MemoryRouter>,
  );
  const add = page.getByRole('button', { name: 'Add a folder from this computer' });
  // The project is in the list before its folder is bound.
  await service.hold('POST /projects/*/devices');
  await add.click();
  await expect
    .element(page.getByRole('button', { name: 'Folder', exact: true }).first())
    .toBeVisible();
  // The project now fills the list, so ProjectList hides the import button. It stays mounted, but
  // a query by role doesn't find hidden elements.
  await expect.element(add).not.toBeInTheDocument();
  // Lets the binding finish; the navigation expected below depends on the import surviving until
  // now.
  await service.release();
  // The service assigns the project id, so the expected path has to be built from its answer.
  const { items } = await projectApi.listProjects('owned');
  await expect
    .element(page.getByRole('status'))
    .toHaveTextContent(threadsHome(items[0]!.project_id));
});
