/*
 * These tests press real save buttons in a browser and then ask the service which moments exist. A
 * scripted fault drops the answer to `POST /moments` after the moment was created, so the page
 * sees a failure although the service has the data. A second save must then lead to one moment if
 * the content counts as the same, and to two moments if it doesn't. Each test signs in first, and
 * `saveTwice` holds the sequence of failing, resetting and saving again that two of them share.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { deleteMoment, getMoment, listMoments } from '#models/moments/calls.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useSubmitCompose } from './useSubmitCompose.ts';

/** Selects an identical file each time, like a user after a reload. */
function Save({ name, title }: { name: string; title: string }) {
  const { submitCompose } = useSubmitCompose();
  const save = () => {
    // Each click builds a new `File` object, so an upload remembered by object can't be found
    // again. Only the name, size and fixed `lastModified` stay equal, and these let the second
    // save be recognized as a repeat.
    const files = [new File(['plan'], name, { lastModified: 1 })];
    return submitCompose({ title, text: '', uri: '', files, knowledge: { tags: [] } });
  };
  return <button onClick={save}>{title}</button>;
}

/** Saves a note twice. The service creates the moment at the first attempt, but its response is lost. */
async function saveTwice(name: string, title: string, corrected: string) {
  storeTokens(await service.signIn());
  // The second button exists only if the title gets corrected. Otherwise both clicks go to the
  // same button, since two buttons with one name would make the lookup ambiguous.
  renderElement(
    <ToastProvider>
      <Save name={name} title={title} />
      {corrected !== title && <Save name={name} title={corrected} />}
    </ToastProvider>,
  );
  // `createMoment` repeats a request by itself after a network failure. The fault has to outlast
  // that repeat, or the first save would already succeed.
  await service.script('POST /moments', { drop: 'answer' }, 99);
  await page.getByRole('button', { name: title }).click();
  await expect
    .element(page.getByText(/^Connection problem|^The recording isn’t uploaded yet/))
    .toBeVisible();
  // The fault must end before the second click, which is expected to succeed.
  await service.reset();
  await page.getByRole('button', { name: corrected }).click();
  await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
}

test.each([
  [
    'creates one moment if a note with a file is saved again after a lost response',
    'plan.txt',
    ['Plan'],
  ],
  [
    'creates one moment if the title of an import is corrected after a lost response',
    'talk.wav',
    ['Tlak', 'Talk'],
  ],
] as const)('%s', async (_, name, [title, corrected = title]) => {
  // For `['Plan']`, `corrected` defaults to 'Plan' and the same title is saved twice. For
  // `['Tlak', 'Talk']`, the second save sends the other title.
  await saveTwice(name, title, corrected);
  const titles = (await listMoments()).moments.map((moment) => moment.title);
  // Comparing with a list of one checks the count and the title together: a leftover 'Tlak' beside
  // 'Talk' would fail.
  expect(titles.filter((each) => each === title || each === corrected)).toEqual([corrected]);
});

test('creates one moment at once if only the response to a note was lost', async () => {
  storeTokens(await service.signIn());
  renderElement(
    <ToastProvider>
      <Save name="oars.txt" title="Oars" />
    </ToastProvider>,
  );
  // Here only one answer is dropped, so the automatic repeat gets through and a single click is
  // enough.
  await service.script('POST /moments', { drop: 'answer' });
  await page.getByRole('button', { name: 'Oars' }).click();
  await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
  const titles = (await listMoments()).moments.map((moment) => moment.title);
  expect(titles.filter((each) => each === 'Oars')).toHaveLength(1);
});

test('imports a file again after its moment was deleted', async () => {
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
  // The moment is there although the page reported a failure, because only the answer was lost.
  const { id } = (await findSpeech())!;
  await deleteMoment(id);
  await page.getByRole('button', { name: 'Speech' }).click();
  await expect.element(page.getByText('Saved. The summary is on its way.')).toBeVisible();
  // A different id shows that the second import made a new moment instead of returning the deleted
  // one.
  expect((await findSpeech())!.id).not.toBe(id);
});

test('uploads the files again if a note was changed after a lost response, so that each moment has its own files', async () => {
  await saveTwice('map.txt', 'Mpa', 'Map');
  const { moments } = await listMoments();
  const files = await Promise.all(
    moments
      .filter(({ title }) => title === 'Mpa' || title === 'Map')
      .map(async ({ id }) => (await getMoment(id)).sources[0]!.asset_id),
  );
  // Two distinct asset ids mean that there are two moments and that they don't share an upload.
  expect(new Set(files).size).toBe(2);
});
