/*
 * Checks in a real browser, against the test service, that a file opened beside a thread closes
 * when the thread changes, and that unsaved text is only given up after a confirmation. Every test
 * starts with the letter already open. The tests switch threads through the store instead of the
 * interface.
 */
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import ProfileChatPage from '../ProfileChatPage.tsx';
import { useChatStore } from '../chatStore.ts';

/**
 * A locator searches anew at each use, so this one can be shared before anything is rendered.
 */
const file = page.getByRole('tab', { name: 'Preview' });

/** Lets the assistant write a letter, which opens beside the thread. */
beforeEach(async () => {
  storeTokens(await service.signIn());
  renderElement(
    <MemoryRouter initialEntries={['/chat']}>
      <ToastProvider>
        <ProfileChatPage kind="page" />
      </ToastProvider>
    </MemoryRouter>,
  );
  await page.getByRole('textbox', { name: 'Message to the assistant' }).fill('Write a letter');
  await userEvent.keyboard('{Enter}');
  await expect.element(file).toBeVisible();
});

test('closes the file with its thread', async () => {
  useChatStore.getState().beginThread();
  await expect.element(file).not.toBeInTheDocument();
});

test('asks before it closes a file with unsaved text together with its thread', async () => {
  // Remember the letter's thread before a new one begins, to have a thread to switch to later.
  const { activeKey, beginThread, showThread } = useChatStore.getState();
  const text = page.getByRole('textbox', { name: 'Text of the file' });
  await page.getByRole('tab', { name: 'Edit' }).click();
  await expect.element(text).toHaveFocus();
  await userEvent.keyboard(' Not yet saved.');
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
  beginThread();
  // Poll, because the question may come only after the store call has returned.
  await expect.poll(() => confirm.mock.calls).toHaveLength(1);
  await expect.element(text).toHaveTextContent('Not yet saved.');

  confirm.mockReturnValue(true);
  showThread(activeKey);
  await expect.element(file).not.toBeInTheDocument();
  // One question for each of the two switches, so the first refusal neither repeats nor suppresses
  // the question.
  expect(confirm).toHaveBeenCalledTimes(2);
});
