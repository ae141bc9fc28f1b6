/*
 * Drives the rename dialog in a browser against a test service and checks how a typed name reaches
 * the speaker map. The setup before each test makes the first speaker of moment 1's run the user,
 * named Sam, and shows the dialog. It also fills the shared run id, path and speaker id, so the
 * helpers work only after it. The tests then script failed answers or delay the loading, and
 * compare request bodies, the store and the service's map.
 */
import { service } from '#base/testing/service.ts';
import '#ui/styles/styles.css';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { momentsApi } from '#models/moments/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { LiveSpeakerRenameDialog } from './LiveSpeakerRenameDialog.tsx';

/**
 * Shared by all tests, so its calls are cleared before each one. Otherwise an earlier call would
 * end the next wait at once.
 */
const onClose = vi.fn<() => void>();
const name = page.getByRole('combobox', { name: 'Name' });
let runId = '';
let path = '';
let speakerId = '';

function show(): void {
  // The id stands in for the speaker's name too, so "Sam" in the field can only come from the
  // loaded map.
  const segment = {
    id: 's',
    text: '',
    translations: [],
    speaker_id: speakerId,
    speaker: speakerId,
  };
  renderElement(
    <ToastProvider>
      <LiveSpeakerRenameDialog segment={segment} runId={runId} onClose={onClose} />
    </ToastProvider>,
  );
}

/** Returns the bodies of all requests that change the speaker map. */
const sent = async () =>
  (await service.requests())
    .filter(({ call }) => call === `PATCH ${path}`)
    .map(({ body }) => body as { idempotency: { key: string }; speakers: object[] });

beforeEach(async () => {
  onClose.mockClear();
  resetSession();
  storeTokens(await service.signIn());
  runId = (await momentsApi.getMoment(1)).moment.summary_run_id!;
  path = `/summary/runs/${runId}/speaker-map`;
  const map = await speakerMapApi.getSpeakerMap(runId);
  const [first, ...others] = map.speakers;
  // The first speaker starts as the user, because only renaming the user brings up the "That’s me"
  // button.
  const speakers = [{ ...first!, display_name: 'Sam', subject: 'self' as const }, ...others];
  await speakerMapApi.updateSpeakerMap(runId, speakers, [], undefined, map);
  await service.reset();
  speakerId = first!.speaker_id;
  show();
  await expect.element(name).not.toHaveValue('');
});

test('names a speaker, who then no longer counts as the user until the user says so', async () => {
  await name.fill('Agnes');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => onClose).toHaveBeenCalled();
  const map = useSpeakerCorrectionStore.getState().maps[runId]!;
  expect(map.speakers[0]).toMatchObject({ display_name: 'Agnes', subject: 'other' });
  // A set drops duplicates, so the lengths differ if an id was confirmed twice: two equal ids give
  // 2 against 1.
  expect(map.confirmed_speaker_ids).toHaveLength(new Set(map.confirmed_speaker_ids).size);
  await page.getByRole('button', { name: 'That’s me' }).click();
  // Asks the service instead of the store, and is polled because the click doesn't wait for the
  // save.
  const speakerNow = async () => (await speakerMapApi.getSpeakerMap(runId)).speakers[0];
  await expect.poll(speakerNow).toMatchObject({ display_name: 'Agnes', subject: 'self' });
});

test('replaces the name by what the user types, even if the name has loaded late', async () => {
  renderElement(null);
  // Must come before the dialog is shown, or the map could load before the request is held.
  await service.hold(`GET ${path}`);
  show();
  await expect.element(name).toHaveFocus();
  await expect.element(name).not.toHaveValue('Sam');
  await service.release();
  await expect.element(name).toHaveValue('Sam');
  // Typed without clearing the field: if the loaded name weren't replaced, the field would hold
  // both names.
  await userEvent.keyboard('Agnes');
  await expect.element(name).toHaveValue('Agnes');
});

test('sends exactly the same request again after a lost response', async () => {
  await service.script(`PATCH ${path}`, { status: 503 });
  await name.fill('Ben');
  await page.getByRole('button', { name: 'Save' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Retry' }).click();
  await expect.poll(() => onClose).toHaveBeenCalled();
  const [first, second] = await sent();
  // Equal bodies include the idempotency key, by which the service recognises the repeated change.
  expect(second).toEqual(first);
});

test('keeps the typed name after a conflict, and adds it to the newest speaker map', async () => {
  await service.script(`PATCH ${path}`, { status: 409 });
  await name.fill('Cem');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.element(page.getByText(/changed in the meantime/)).toBeVisible();
  await expect.element(name).toHaveValue('Cem');
  await expect.element(name).toBeEnabled();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => onClose).toHaveBeenCalled();
  const [first, second] = await sent();
  // After a conflict the change is built anew on another map, so it needs its own key.
  expect(second!.idempotency.key).not.toBe(first!.idempotency.key);
});
