import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { deleteMoment, getMoment, listMoments } from '#models/moments/calls.ts';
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
async function saveTwice(name: string, title: string, corrected: string) {
  storeTokens(await service.signIn());
  renderElement(
    <ToastProvider>
      <Save name={name} title={title} />
      {corrected !== title && <Save name={name} title={corrected} />}
    </ToastProvider>,
  );
  await service.script('POST /moments', { drop: 'answer' }, 99);
  await page.getByRole('button', { name: title }).click();
  await expect
    .element(page.getByText(/^Connection problem|^The recording isn’t uploaded yet/))
    .toBeVisible();
  await service.reset();
  await page.getByRole('button', { name: corrected }).click();
  await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
}

test.each([
  ['a note with a file whose answer was lost is one moment after a reload', 'plan.txt', ['Plan']],
  ['an import whose title is corrected after a lost answer is one', 'talk.wav', ['Tlak', 'Talk']],
] as const)('%s', async (_, name, [title, corrected = title]) => {
  await saveTwice(name, title, corrected);
  const titles = (await listMoments()).moments.map((moment) => moment.title);
  expect(titles.filter((each) => each === title || each === corrected)).toEqual([corrected]);
});

test('an import whose moment was deleted can be brought again', async () => {
  storeTokens(await service.signIn());
  renderElement(
    <ToastProvider>
      <Save name="speech.wav" title="Speech" />
    </ToastProvider>,
  );
  const findSpeech = async () =>
    (await listMoments()).moments.find((moment) => moment.title === 'Speech');
  await service.script('POST /moments', { drop: 'answer' }, 99);
  await page.getByRole('button', { name: 'Speech' }).click();
  await expect.element(page.getByText(/^The recording isn’t uploaded yet/)).toBeVisible();
  await service.reset();
  const { id } = (await findSpeech())!;
  await deleteMoment(id);
  await page.getByRole('button', { name: 'Speech' }).click();
  await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
  expect((await findSpeech())!.id).not.toBe(id);
});

test('a note that is written on after a lost answer has files of its own, which outlast the first one', async () => {
  await saveTwice('map.txt', 'Mpa', 'Map');
  const { moments } = await listMoments();
  const files = await Promise.all(
    moments
      .filter(({ title }) => title === 'Mpa' || title === 'Map')
      .map(async ({ id }) => (await getMoment(id)).sources[0]!.asset_id),
  );
  expect(new Set(files).size).toBe(2);
});
