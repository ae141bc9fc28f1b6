/*
 * Renders the sidebar's thread list in a real browser, with only those model fields that each case
 * needs. The cases cover expanding a long list and a failed load.
 */
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import type { ShellThread } from './shellThreads.ts';
import { SidebarThreadList } from './SidebarThreadList.tsx';
import type { WorkspaceSidebarModel } from '../useWorkspaceSidebarModel.ts';

test('"Show more" expands a long list without scrolling to the open thread', async () => {
  const threads = Array.from({ length: 80 }, (_, index): ShellThread => {
    const title = `Thread ${index}`;
    // Thread 70 lies far beyond the rows shown at first, so it is the row that could pull the
    // scroll position down when the list grows.
    const active = index === 70;
    return { key: title, path: '/', title, status: 'idle', active, archived: false };
  });
  renderElement(
    <MemoryRouter>
      <div data-testid="sidebar" style={{ height: 300, overflow: 'auto' }}>
        <SidebarThreadList model={{} as WorkspaceSidebarModel} threads={threads} archived={[]} />
      </div>
    </MemoryRouter>,
  );
  await page.getByRole('button', { name: 'Show more' }).click();
  // Thread 6 is not among the first five, so seeing it proves that the list has expanded. The
  // exact match keeps out Thread 60 to Thread 69.
  await expect.element(page.getByRole('link', { name: 'Thread 6', exact: true })).toBeInViewport();
  expect(page.getByTestId('sidebar').element().scrollTop).toBe(0);
});

test("shows an error if the list can't be loaded, and still shows the open thread", async () => {
  const reloadThreads = vi.fn();
  // Without a projectId the list counts as personal, and only such a list shows the load error.
  const model = { threadsFailed: true, reloadThreads } as unknown as WorkspaceSidebarModel;
  const open: ShellThread = {
    key: 'open',
    path: '/',
    title: 'Open thread',
    status: 'idle',
    active: true,
    archived: false,
  };
  renderElement(
    <MemoryRouter>
      <SidebarThreadList model={model} threads={[open]} archived={[]} />
    </MemoryRouter>,
  );
  await expect.element(page.getByRole('link', { name: 'Open thread' })).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  // The retry button must call the model's function, and a single click must call it once.
  expect(reloadThreads).toHaveBeenCalledOnce();
});
