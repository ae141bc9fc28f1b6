import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import ProfileChatPage from '../ProfileChatPage.tsx';
import { useChatStore } from '../chatStore.ts';

test('opens a new artifact beside its thread, and closes it with the thread', async () => {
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
  const file = page.getByRole('tab', { name: 'Preview' });
  await expect.element(file).toBeVisible();
  useChatStore.getState().beginThread();
  await expect.element(file).not.toBeInTheDocument();
});
