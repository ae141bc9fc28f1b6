/*
 * Runs demo blocks in a real browser and operates them through roles and labels, as a visitor
 * would. Each test mounts one block with `show`, clicks through it and then checks what is
 * visible. The expectations wait for the page to catch up, so no explicit delays are needed
 * between steps.
 */
import { createMemoryRouter, RouterProvider } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { navigateThrough } from '#routing/navigation.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { HomeLookDemo } from './home/HomeLookDemo.tsx';
import { ChatAttachmentToolbarDemo } from './inputs/ChatAttachmentToolbarDemo.tsx';
import { ProjectRowsDemo } from './sidebar/ProjectRowsDemo.tsx';
import { SidebarDemo } from './sidebar/SidebarDemo.tsx';

function show(element: React.ReactElement) {
  // The path '*' matches any address, so the block stays mounted when a click inside it navigates.
  const router = createMemoryRouter([{ path: '*', element }]);
  navigateThrough(router);
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
}
const button = (name: string | RegExp) => page.getByRole('button', { name });

test('keeps the first ten of twelve attachments, and skips a file of an unsupported type', async () => {
  show(<ChatAttachmentToolbarDemo />);
  const files = Array.from(
    { length: 12 },
    (_, index) => new File(['text'], `${index + 1}.txt`, { type: 'text/plain' }),
  );
  // A script can't construct a `FileList` directly, so the files are collected in a
  // `DataTransfer`, whose list the input accepts.
  const chosen = new DataTransfer();
  // The unsupported file comes first on purpose: if it took one of the ten places, 10.txt would be
  // missing below.
  for (const file of [new File(['?'], 'virus.exe'), ...files]) chosen.items.add(file);
  const chooser = document.querySelector<HTMLInputElement>('input[type="file"]')!;
  chooser.files = chosen.files;
  // Assigning `files` from a script fires no event. It has to bubble, because React listens at the
  // root of the tree.
  chooser.dispatchEvent(new Event('change', { bubbles: true }));
  await expect.element(button('Remove “10.txt”')).toBeVisible();
  await expect.element(page.getByText('11.txt')).not.toBeInTheDocument();
  await button('Remove “1.txt”').click();
  await expect.element(page.getByText('1.txt', { exact: true })).not.toBeInTheDocument();
});

test('the sample sidebars can be reset, and signing out there is only simulated', async () => {
  show(<SidebarDemo />);
  await button('模拟身份').click();
  await expect.element(page.getByRole('note')).toHaveTextContent('正在以 林予安 的身份浏览');
  await button('录音中').first().click();
  await expect.element(button('Record，录音中')).toHaveAttribute('aria-current', 'page');
  await button('通知，有未读消息').click();
  // Undoes three changes at once: the assumed identity, the recording state and the opened
  // notifications. The note and the unread label are checked afterwards.
  await button('重置').click();
  await expect.element(page.getByRole('note')).not.toBeInTheDocument();
  await expect.element(button('通知，有未读消息')).toBeVisible();

  await button('打开 林予安 的账号菜单').click();
  await page.getByRole('menuitem', { name: '退出登录' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await expect.element(page.getByText('退出登录演示已完成')).toBeVisible();
});

test('an archived sample thread stays in the archive when the user asks for a new thread', async () => {
  show(<ProjectRowsDemo />);
  const project = page.getByRole('button', { name: '产品讨论', exact: true });
  await project.click();
  await page.getByRole('link', { name: '新对话' }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Archive' }).click();
  await expect.element(button(/^Archived/)).toHaveTextContent('2');
  // The second click on the project must leave the archive count at 2. A thread that came back
  // from the archive would lower it.
  await project.click();
  await expect.element(button(/^Archived/)).toHaveTextContent('2');
});

test('the sample home page hides sections that have no content', async () => {
  show(<HomeLookDemo />);
  const todos = page.getByRole('region', { name: '近期待办演示' });
  // Both items have to be ticked off before the region disappears, since one open item is still
  // content.
  await todos.getByRole('button', { name: /晚饭后/ }).click();
  await todos.getByRole('button', { name: /整理/ }).click();
  await expect.element(todos).not.toBeInTheDocument();
  await page.getByRole('tab', { name: '空状态' }).click();
  await expect.element(page.getByText('还没有记录')).toBeVisible();
  await page.getByRole('tab', { name: '无最近' }).click();
  await expect.element(page.getByRole('region', { name: '最近记录演示' })).not.toBeInTheDocument();
});
