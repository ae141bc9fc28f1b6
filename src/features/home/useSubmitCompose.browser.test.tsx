import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { listMoments } from '#models/moments/calls.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useSubmitCompose } from './useSubmitCompose.ts';

/** Chooses the same file each time, as after a reload. */
function Plan({ name, type, titles }: { name: string; type: string; titles: string[] }) {
  const { submitCompose } = useSubmitCompose('multimodal', () => {});
  const save = (title: string) => {
    const files = [new File(['plan'], name, { type, lastModified: 1 })];
    return submitCompose({ title, text: '', uri: '', files, knowledge: { tags: [] } });
  };
  return titles.map((title, index) => (
    <button key={title} onClick={() => save(title)}>
      {`Save ${index}`}
    </button>
  ));
}

test.each([
  ['plan.txt', 'text/plain', ['Plan']],
  ['talk.wav', 'audio/wav', ['Tlak', 'Talk']],
])(
  '%s, whose moment was never heard of, can be saved after a reload, also once its title is corrected',
  async (name, type, titles) => {
    storeTokens(await service.signIn());
    renderElement(
      <ToastProvider>
        <Plan {...{ name, type, titles }} />
      </ToastProvider>,
    );
    await service.script('POST /moments', { drop: 'answer' }, 9);
    await page.getByRole('button', { name: 'Save 0' }).click();
    await expect.element(page.getByText('Connection problem')).toBeVisible();
    await service.reset();
    await page.getByRole('button', { name: `Save ${titles.length - 1}` }).click();
    await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
    const { moments } = await listMoments();
    const saved = moments.map(({ title }) => title).filter((title) => titles.includes(title));
    expect(saved).toEqual([titles.at(-1)]);
  },
);
