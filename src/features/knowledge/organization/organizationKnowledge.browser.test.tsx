import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { randomUuid } from '#base/random.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { firstTexts } from '#i18n/languages.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { knowledgeApi } from './api.ts';
import { emptyDraft } from './draft.ts';
import EnterpriseKnowledgePage from './EnterpriseKnowledgePage.tsx';

test('whoever writes in an entry that somebody has deleted is told so, and may save a new one', async () => {
  await firstTexts;
  storeTokens(await service.signIn());
  const draft = { ...emptyDraft, title: 'Boats', content: 'Two' };
  for (const left of (await knowledgeApi.listKnowledge({ query: 'Boats' })).items)
    await knowledgeApi.deleteKnowledge(left.id);
  const { id } = await knowledgeApi.createKnowledge(draft, randomUuid());
  const router = createMemoryRouter([{ path: '*', element: <EnterpriseKnowledgePage /> }]);
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
  await page.getByRole('button', { name: 'Edit Boats' }).click();
  await knowledgeApi.deleteKnowledge(id);
  await page.getByRole('textbox', { name: 'Text' }).fill('Three');
  const save = page.getByRole('button', { name: 'Save' });
  await save.click();
  await expect.element(page.getByText("doesn't exist or was deleted")).toBeVisible();
  await save.click();
  const entry = page.getByRole('listitem').filter({ hasText: 'Boats' });
  await expect.element(entry).toHaveTextContent('Three');
});
