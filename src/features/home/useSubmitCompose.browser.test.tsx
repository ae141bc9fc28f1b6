import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { listMoments } from '#models/moments/calls.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useSubmitCompose } from './useSubmitCompose.ts';

/** Chooses the same file each time, as after a reload. */
function Save({ name, title }: { name: string; title: string }) {
  const { submitCompose } = useSubmitCompose('multimodal', () => {});
  const save = () => {
    const files = [new File(['plan'], name, { lastModified: 1 })];
    return submitCompose({ title, text: '', uri: '', files, knowledge: { tags: [] } });
  };
  return <button onClick={save}>{title}</button>;
}

/** The service makes the moment, and its answer is lost until the second title is chosen. */
async function saveTwice(name: string, title: string, corrected = title) {
  storeTokens(await service.signIn());
  renderElement(
    <ToastProvider>
      <Save name={name} title={title} />
      {corrected !== title && <Save name={name} title={corrected} />}
    </ToastProvider>,
  );
  await service.script('POST /moments', { drop: 'answer' }, 9);
  await page.getByRole('button', { name: title }).click();
  await expect.element(page.getByText('Connection problem')).toBeVisible();
  await service.reset();
  await page.getByRole('button', { name: corrected }).click();
  await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
}

test('a file whose moment was never heard of can be saved after a reload', () =>
  saveTwice('plan.txt', 'Plan'));

test('an import whose title is corrected after a lost answer is one moment', async () => {
  await saveTwice('talk.wav', 'Tlak', 'Talk');
  const titles = (await listMoments()).moments.map(({ title }) => title);
  expect(titles.filter((title) => /^T(al|la)k$/.test(title))).toEqual(['Talk']);
});
