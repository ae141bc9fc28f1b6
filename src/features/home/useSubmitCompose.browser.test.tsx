import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useSubmitCompose } from './useSubmitCompose.ts';

/** Chooses the same file each time, as after a reload. */
function Plan() {
  const { submitCompose } = useSubmitCompose('multimodal', () => {});
  const save = () => {
    const files = [new File(['plan'], 'plan.txt', { type: 'text/plain', lastModified: 1 })];
    return submitCompose({ title: 'Plan', text: '', uri: '', files, knowledge: { tags: [] } });
  };
  return <button onClick={save}>Save</button>;
}

test('a file whose moment was never heard of can be saved after a reload', async () => {
  storeTokens(await service.signIn());
  renderElement(
    <ToastProvider>
      <Plan />
    </ToastProvider>,
  );
  const save = page.getByRole('button', { name: 'Save' });
  await service.script('POST /moments', { drop: 'answer' }, 9);
  await save.click();
  await expect.element(page.getByText('Connection problem')).toBeVisible();
  await service.reset();
  await save.click();
  await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
});
